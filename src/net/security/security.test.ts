/*
 * Checks how the signature classes behave without native hooks: which error each stage gives, and
 * that state is restored afterwards. Where a path lies behind a hook, the test puts its own
 * functions on the instance, so the surrounding code runs for real.
 */
import { expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import { XML } from '../../core/xml/XML';
import { XMLList } from '../../core/xml/XMLList';
import { AVMPlusDigest } from './AVMPlusDigest';
import { X500DistinguishedName, X509Certificate } from './certificates';
import { CryptContext } from './CryptContext';
import { XMLCanonicalizer, XMLSignatureEnvelopedTransformer } from './XMLCanonicalizer';
import { XMLSignatureValidator } from './XMLSignatureValidator';

const method = '<CanonicalizationMethod Algorithm="http://www.w3.org/TR/2001/REC-xml-c14n-20010315"/>';
/**
 * Gets past the algorithm check but has no certificate, so it reaches the next stage.
 */
const signed = `<SignedInfo>${method}</SignedInfo><SignatureValue>a</SignatureValue>`;
// The rows fail at different stages: no method, an unknown algorithm, no certificate, and a
// certificate for which the adding method has no implementation.
test.each([
  ['<SignedInfo/>', 'Unsupported canonicalization method: '],
  ['<SignedInfo><CanonicalizationMethod Algorithm="x"/></SignedInfo>', 'Unsupported canonicalization method: x'],
  [signed, "Encountered an error while parsing signer's certificate"],
  [
    `${signed}<KeyInfo><X509Data><X509Certificate>AA==</X509Certificate></X509Data></KeyInfo>`,
    'Encountered an error while parsing KeyInfo.X509Data ',
  ],
])('no signature is valid: %s', (content, message) => {
  const validator = new XMLSignatureValidator();
  const signature = new XML(`<Signature xmlns="http://www.w3.org/2000/09/xmldsig#">${content}</Signature>`);
  // The second round shows that the first cleared the validating flag; otherwise a different error
  // would come.
  for (let i = 0; i < 2; i++) expect(() => validator.verify(signature)).toThrow(message);
  expect([validator.validityStatus, validator.referencesStatus, XMLSignatureValidator.isSupported]).toEqual([
    'unknown',
    'unknown',
    false,
  ]);
});

test('empty elements get both their tags, and the way of writing stays', () => {
  const list = new XMLList('<a><b/><c d="e"/></a>');
  const canonicalizer = new XMLCanonicalizer();
  expect(canonicalizer.CanonicalizeXMLList(list)).toBe('<a><b></b><c d="e"></c></a>');
  // Throws while pretty printing is off, so the line after it proves that the setting is restored
  // after a failure too.
  expect(() => canonicalizer.CanonicalizeXML(new XML('<a/>'))).toThrow('does not implement c14nTransform');
  expect(XML.prettyPrinting).toBe(true);
});

test('a signature is taken out of a copy of its document', () => {
  const signature = new XML('<Signature><a/></Signature>');
  const document = new XML('<doc><b><Signature><a/></Signature></b><Signature/></doc>');
  // Only the signature with the child a equals the given one. The empty one stays, leaving 1 in
  // the copy and 2 in the original.
  const copy = new XMLSignatureEnvelopedTransformer().transform(signature, document);
  expect([copy.descendants('Signature').length(), document.descendants('Signature').length()]).toEqual([1, 2]);
});

test('digests and certificates are not known', () => {
  const digest = new AVMPlusDigest();
  expect(() => digest.Init(-1)).toThrow('Unrecognized digest method');
  expect(() => digest.Init(1.5)).toThrow('does not implement initInternal');
  expect(() => digest.Update('a' as never)).toThrow('cannot convert a to flash.utils::IDataInput');
  const update = vi.fn(() => 0);
  // Own properties hide the hooks of the prototype. The error text is always 'full', so Update
  // throws although iUpdate returned 0, and the count of 1 shows that the hook did run.
  Object.defineProperties(digest, {
    iUpdate: { value: update },
    clearErrorLog: { value: () => {} },
    getLastError: { value: () => 'full' },
  });
  expect(() => digest.Update(new ByteArray())).toThrow('full');
  expect(update).toHaveBeenCalledTimes(1);
  expect([
    new X509Certificate().version,
    new X509Certificate().subject,
    new X500DistinguishedName().toString(),
  ]).toEqual([0, null, null]);
});

test('a signer is trusted with what his flags say, once he is checked', () => {
  const context = new CryptContext();
  expect(context.getSignerTrustSettings()).toEqual([]);
  const { STATUS_VALID, TRUSTFLAG_SIGNING, TRUSTFLAG_CODESIGNING } = CryptContext;
  // Opens both conditions of trustSettings and answers flags of 1 | 4 = 5, so the middle entry,
  // playlistSigning, is left out.
  Object.defineProperties(context, {
    HasValidVerifySession: { value: () => true },
    getOverallStatus: { value: () => STATUS_VALID },
    getSignerTrustFlags: { value: () => TRUSTFLAG_SIGNING | TRUSTFLAG_CODESIGNING },
  });
  expect(context.getSignerTrustSettings()).toEqual(['signing', 'codeSigning']);
});
