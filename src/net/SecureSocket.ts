/*
 * Opens the same kind of byte stream as `Socket`, but over a connection that is encrypted without
 * exception, while the questions about support and the certificate get fixed answers.
 */
import { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { sends } from '../kernel/metaTags';
import { strict } from '../kernel/types';
import { Socket } from './Socket';

/** A socket that nobody can listen to. The browser checks the server's certificate, and shows it to no script. */
export class SecureSocket extends Socket {
  static {
    as3(this, 'flash.net::SecureSocket', {
      meta: [
        sends('securityError', 'SecurityErrorEvent'),
        sends('socketData', 'ProgressEvent'),
        sends('ioError', 'IOErrorEvent'),
        sends('connect', 'Event'),
        sends('close', 'Event'),
      ],
    });
  }

  constructor() {
    super();
  }

  get isSupported(): boolean {
    return false;
  }

  get serverCertificate(): string | null {
    return null;
  }

  get serverCertificateStatus(): any {
    return null;
  }

  addBinaryChainBuildingCertificate(certificate: ByteArray, trusted: boolean): void {
    strict(certificate, ByteArray);
  }

  protected override __isSecure(): boolean {
    return true;
  }
}
