import { utf8Decode } from './ByteUtils';
import { parseDocument } from './DocumentStore';
import { fetchReply, SdkMethod } from './SdkLoader';

const API = { version: 1.6 };
const TIMEOUT_MS = 20_000;

/** Calls the functions of a Parse server. */
export class ParseClient {
  constructor(
    private readonly applicationId: string,
    private readonly restKey: string,
    private readonly address: string,
  ) {}

  /** The reply's value, or null where there is none. */
  async callFunction(name: string, parameters: object = {}): Promise<unknown> {
    const reply = await fetchReply(
      {
        url: `${this.address}functions/${name}`,
        method: SdkMethod.POST,
        contentType: 'application/json',
        headers: [
          { name: 'X-Parse-Application-Id', value: this.applicationId },
          { name: 'X-Parse-REST-API-Key', value: this.restKey },
          { name: 'X-HTTP-Method-Override', value: SdkMethod.POST },
        ],
        data: { ...parameters, api: (parameters as { api?: object }).api ?? API },
      },
      TIMEOUT_MS,
    );
    return parseDocument(reply && utf8Decode(reply as ArrayBuffer));
  }
}
