/*
 * Takes an XML signature through the stages of a check and always ends by throwing. verify looks
 * at the canonicalization method, loads the certificates of KeyInfo into a fresh CryptContext and
 * canonicalizes SignedInfo. The signer getters ask whichever context is current, while the status
 * getters answer a constant. A flag held during verify makes the setters, addCertificate and a
 * nested verify refuse.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import type { IDataInput } from '../../core/utils/IDataInput';
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { XML } from '../../core/xml/XML';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, as3interface } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { api, native, sends, version } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { ReferencesValidationSetting, RevocationCheckSettings, SignatureStatus } from './constants';
import { CryptContext } from './CryptContext';
import { XMLCanonicalizer } from './XMLCanonicalizer';

/** Finds the data that a signature speaks of. */
export interface IURIDereferencer {
  dereference(uri: string): IDataInput;
}
/**
 * Shares its name with the interface on purpose: the interface is gone at run time, and strict in
 * the uriDereferencer setter needs a value to check against.
 */
export const IURIDereferencer = as3interface<IURIDereferencer>('flash.security::IURIDereferencer');

/** Canonical XML 1.0. */
const XML_TRANSFORM_C14N = 'http://www.w3.org/TR/2001/REC-xml-c14n-20010315';

/**
 * Goes down one level of children for each name and collects every match in document order. Only
 * local names are compared, so prefixes and namespaces make no difference. A step without matches
 * gives an empty array instead of an error. With two X509Data of one certificate each, the path
 * KeyInfo, X509Data, X509Certificate finds both.
 */
const elementsAt = (node: XML, ...path: string[]): XML[] =>
  path.reduce(
    (nodes, name) =>
      nodes.flatMap(each => (each.children().__iterator(true) as XML[]).filter(child => child.localName() === name)),
    [node],
  );

/**
 * Checks the signatures of XML documents, as far as that goes without anybody who knows certificates. So it says that it isn't
 * supported, every check ends with an error, and no status is ever "valid".
 */
export class XMLSignatureValidator extends surface(EventDispatcher, {
  static: { accessors: { isSupported: 'readonly Boolean' } },
}) {
  static {
    as3(this, 'flash.security::XMLSignatureValidator', {
      meta: [
        api('661'),
        native('XMLSignatureValidatorObject', 'XMLSignatureValidatorClass', { construct: 'check', gc: 'exact' }),
        sends('error', 'ErrorEvent'),
        sends('complete', 'Event'),
      ],
      memberMeta: { referencesValidationSetting: [api('663'), api('663')], isSupported: [version('air2.0')] },
    });
  }

  private m_uriDereferencer: IURIDereferencer | null = null;
  /**
   * True only while verify runs.
   */
  private m_isValidating = false;
  private m_referencesValidationSetting: string | null = ReferencesValidationSetting.VALID_IDENTITY;
  private m_revocationCheckSetting: string | null = RevocationCheckSettings.BEST_EFFORT;
  private m_useSystemTrustStore = false;
  /**
   * Made at once, so that the signer getters have a context to ask before the first verify.
   */
  private m_cryptContext = new CryptContext();

  constructor() {
    super();
  }

  get uriDereferencer(): IURIDereferencer | null {
    return this.m_uriDereferencer;
  }
  set uriDereferencer(value: IURIDereferencer | null) {
    // Both this check and strict can throw before the assignment, so a refused value leaves the
    // old one in place.
    this.throwIfValidating();
    this.m_uriDereferencer = strict(value, IURIDereferencer);
  }

  get useSystemTrustStore(): boolean {
    return this.m_useSystemTrustStore;
  }
  set useSystemTrustStore(value: boolean) {
    this.throwIfValidating();
    this.m_useSystemTrustStore = !!value;
  }

  get revocationCheckSetting(): string | null {
    return this.m_revocationCheckSetting;
  }
  set revocationCheckSetting(value: string | null) {
    this.throwIfValidating();
    this.m_revocationCheckSetting = as(value, String);
  }

  get referencesValidationSetting(): string | null {
    return this.m_referencesValidationSetting;
  }
  set referencesValidationSetting(value: string | null) {
    this.throwIfValidating();
    this.m_referencesValidationSetting = as(value, String);
  }

  get referencesStatus(): string {
    return SignatureStatus.UNKNOWN;
  }

  get digestStatus(): string {
    return SignatureStatus.UNKNOWN;
  }

  get identityStatus(): string {
    return SignatureStatus.UNKNOWN;
  }

  get validityStatus(): string {
    return SignatureStatus.UNKNOWN;
  }

  /**
   * Empty unless the current context reports a valid session and a valid status.
   */
  get signerTrustSettings(): string[] | null {
    return this.m_cryptContext.getSignerTrustSettings();
  }

  get signerExtendedKeyUsages(): string[] | null {
    return this.m_cryptContext.getSignerExtendedKeyUsages();
  }

  get signerCN(): string | null {
    return this.m_cryptContext.signerCN;
  }

  get signerDN(): string | null {
    return this.m_cryptContext.signerDN;
  }

  addCertificate(certificate: ByteArray, trusted: boolean): any {
    // The type is checked before the state, so a wrong argument is reported as such even during a
    // check.
    const bytes = strict(certificate, ByteArray);
    this.throwIfValidating();
    this.m_cryptContext.addChainBuildingCertRaw(bytes, !!trusted);
  }

  /** Always fails: with what is wrong in the signature's form, or else at the point that needs somebody who knows certificates. */
  verify(signature: XML): void {
    // Converted before the flag is set, so a wrong argument doesn't touch the state.
    const node = strict(signature, XML)!;
    this.throwIfValidating();
    this.m_isValidating = true;
    try {
      // Takes the first match or undefined. A missing SignedInfo or method doesn't fail here but
      // at the comparison below, as an unsupported method.
      const [info] = elementsAt(node, 'SignedInfo');
      const [method] = info ? elementsAt(info, 'CanonicalizationMethod') : [];
      const algorithm = method ? String(method.attribute('Algorithm')) : '';
      // The comparison is exact. Getting past it also proves that info exists, which the info!
      // further down relies on.
      if (algorithm !== XML_TRANSFORM_C14N) throw new Error(`Unsupported canonicalization method: ${algorithm}`);
      // Comes before canonicalizing, so trouble with the certificates is reported first.
      this.readSigKeyInfo(node);
      new XMLCanonicalizer().CanonicalizeXML(info!);
      throw new IllegalOperationError('Signatures can not be verified.');
    } finally {
      // Every way out of the try block is a throw, so only finally can clear the flag. If it
      // stayed set, all later setters and checks would be refused.
      this.m_isValidating = false;
    }
  }

  private readSigKeyInfo(signature: XML): void {
    // A new context keeps certificates of an earlier signature out of this one. It is stored
    // before parsing, so the signer getters already see it if parsing fails.
    const context = (this.m_cryptContext = new CryptContext());
    const certificates = elementsAt(signature, 'KeyInfo', 'X509Data', 'X509Certificate').map(String);
    try {
      // The false takes the place that addCertificate gives to its trusted argument: being carried
      // in the signature doesn't make a certificate trusted.
      for (const certificate of certificates) context.addChainBuildingCertBase64(certificate, false);
      for (const list of elementsAt(signature, 'KeyInfo', 'X509Data', 'X509CRL'))
        context.addCRLRevEvidenceBase64(String(list));
    } catch {
      // Replaces whatever a hook threw, including the error of a hook without implementation, with
      // one message.
      throw new Error('Encountered an error while parsing KeyInfo.X509Data ');
    }
    const [name] = elementsAt(signature, 'KeyInfo', 'X509Data', 'X509SubjectName');
    try {
      // Thrown only to reach the catch below, which supplies the message. A signature without
      // certificates therefore fails even when it names a subject.
      if (!certificates.length) throw new Error();
      // A subject name picks the signer; without one, the first certificate in document order
      // counts as the signer's.
      if (name) context.setSignerCertDN(String(name));
      else context.setSignerCert(certificates[0]);
    } catch {
      throw new Error("Encountered an error while parsing signer's certificate");
    }
  }

  private throwIfValidating(): void {
    if (this.m_isValidating) Error.throwError(IllegalOperationError, 2037);
  }
}
