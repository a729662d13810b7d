import { defineStatistics } from './defineStatistics';

/** What a stream exchanges with its peers, its server and IP multicast. */
export const NetStreamMulticastInfo = defineStatistics('flash.net::NetStreamMulticastInfo', [
  ['sendDataBytesPerSecond', 'Number'],
  ['sendControlBytesPerSecond', 'Number'],
  ['receiveDataBytesPerSecond', 'Number'],
  ['receiveControlBytesPerSecond', 'Number'],
  ['bytesPushedToPeers', 'Number'],
  ['fragmentsPushedToPeers', 'Number'],
  ['bytesRequestedByPeers', 'Number'],
  ['fragmentsRequestedByPeers', 'Number'],
  ['bytesPushedFromPeers', 'Number'],
  ['fragmentsPushedFromPeers', 'Number'],
  ['bytesRequestedFromPeers', 'Number'],
  ['fragmentsRequestedFromPeers', 'Number'],
  ['sendControlBytesPerSecondToServer', 'Number'],
  ['receiveDataBytesPerSecondFromServer', 'Number'],
  ['bytesReceivedFromServer', 'Number'],
  ['fragmentsReceivedFromServer', 'Number'],
  ['receiveDataBytesPerSecondFromIPMulticast', 'Number'],
  ['bytesReceivedFromIPMulticast', 'Number'],
  ['fragmentsReceivedFromIPMulticast', 'Number'],
]);
