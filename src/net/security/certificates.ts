/** Certificates, of which the browser shows none. */
import { api, native } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';

/**
 * Type descriptions used again and again below. The class is named by a string, so the certificate
 * can refer to X500DistinguishedName before that is defined.
 */
const text = 'readonly String';
const name = 'readonly flash.security::X500DistinguishedName';

/**
 * A table of names and types without code. A new instance answers with the default of the declared
 * type: 0 for version, null for subject.
 */
export const X509Certificate = defineSurface(
  'flash.security::X509Certificate',
  Object,
  {
    accessors: {
      encoded: 'readonly flash.utils::ByteArray',
      issuer: name,
      issuerUniqueID: text,
      serialNumber: text,
      signatureAlgorithmOID: text,
      signatureAlgorithmParams: 'readonly flash.utils::ByteArray',
      subject: name,
      subjectPublicKey: text,
      subjectPublicKeyAlgorithmOID: text,
      subjectUniqueID: text,
      validNotAfter: 'readonly Date',
      validNotBefore: 'readonly Date',
      version: 'readonly uint',
    },
  },
  { meta: [native('X509CertificateObject', 'X509CertificateClass'), api('674')] },
);

/**
 * The type of issuer and subject above. Its toString has no body either, so it returns null
 * instead of a joined name.
 */
export const X500DistinguishedName = defineSurface(
  'flash.security::X500DistinguishedName',
  Object,
  {
    accessors: {
      commonName: text,
      countryName: text,
      localityName: text,
      organizationalUnitName: text,
      organizationName: text,
      stateOrProvinceName: text,
    },
    methods: { toString: ['String'] },
  },
  { meta: [native('X500DistinguishedNameObject', 'X500DistinguishedNameClass'), api('674')] },
);
