/*
 * Puts checked methods in front of a set of digest hooks. Init picks the method, the updates feed
 * in data, and FinishDigest hands over the expected value. All but Init run through one private
 * wrapper, which turns an error text left in the hooks' log into a thrown Error.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { IDataInput } from '../../core/utils/IDataInput';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { api, native } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';

/** A digest for signatures, which nothing here works out. */
export class AVMPlusDigest extends surface(Object, {
  hooks: {
    initInternal: ['void', 'uint'],
    iUpdate: ['uint', 'flash.utils::ByteArray'],
    iUpdateWithString: ['uint', 'String'],
    iFinishDigest: ['uint', 'String'],
    getLastError: ['String'],
    clearErrorLog: ['void'],
  },
}) {
  static {
    as3(this, 'flash.security::AVMPlusDigest', {
      meta: [api('661'), native('AVMPlusDigestObject', 'AVMPlusDigestClass', { construct: 'native' })],
    });
  }

  static readonly DIGESTMETHOD_SHA256: uint = 1;

  Init(method: uint): void {
    // The unsigned conversion comes before the comparison, so 1.5 becomes 1 and passes, while -1
    // becomes 4294967295 and is refused.
    if (method >>> 0 !== AVMPlusDigest.DIGESTMETHOD_SHA256) throw new Error('Unrecognized digest method');
    this.initInternal(method >>> 0);
  }

  Update(data: IDataInput): uint {
    const input = strict(data, IDataInput);
    // The hook is declared for a ByteArray, so another kind of IDataInput reaches it as null.
    return this.checked(() => this.iUpdate(input instanceof ByteArray ? input : null));
  }

  UpdateWithString(data: string): uint {
    return this.checked(() => this.iUpdateWithString(as(data, String)));
  }

  /** 0 when the digest is the expected one. */
  FinishDigest(expected: string): uint {
    return this.checked(() => this.iFinishDigest(as(expected, String)));
  }

  /**
   * Empties the log first, so that an older message isn't blamed on this run, and again before
   * throwing, so that this one isn't left behind. A null message means success.
   */
  private checked(run: () => uint): uint {
    this.clearErrorLog();
    const result = run();
    const message = this.getLastError();
    if (message === null) return result;
    this.clearErrorLog();
    throw new Error(message);
  }
}
