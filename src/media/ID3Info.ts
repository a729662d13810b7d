import { defineRecord } from '../kernel/defineRecord';

/** What a song tells of itself. Further tags are added to it. */
export const ID3Info = defineRecord(
  'flash.media::ID3Info',
  Object,
  [
    ['songName', 'String'],
    ['artist', 'String'],
    ['album', 'String'],
    ['year', 'String'],
    ['comment', 'String'],
    ['genre', 'String'],
    ['track', 'String'],
  ],
  { prefix: '', takes: false, final: true, dynamic: true },
);
