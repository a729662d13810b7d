/*
 * Defines sets of string constants through one helper, each under its qualified name and with the
 * shared final option. The signature validator takes its defaults and statuses from here, and
 * CryptContext its trust settings.
 */
import { defineConstants } from '../../kernel/constants';
import { api } from '../../kernel/metaTags';

/**
 * Spread into a new object where tags are added, so the shared one never changes.
 */
const final = { final: true } as const;

export const SignatureStatus = defineConstants(
  'flash.security::SignatureStatus',
  { VALID: 'valid', INVALID: 'invalid', UNKNOWN: 'unknown' },
  final,
);

export const ReferencesValidationSetting = defineConstants(
  'flash.security::ReferencesValidationSetting',
  { VALID_IDENTITY: 'validIdentity', VALID_OR_UNKNOWN_IDENTITY: 'validOrUnknownIdentity', NEVER: 'never' },
  { ...final, tags: [api('663')] },
);

/**
 * One text departs from its name: 'requiredIfInfoAvailable'. Compare with the constant, not with a
 * text guessed from it.
 */
export const RevocationCheckSettings = defineConstants(
  'flash.security::RevocationCheckSettings',
  {
    NEVER: 'never',
    BEST_EFFORT: 'bestEffort',
    REQUIRED_IF_AVAILABLE: 'requiredIfInfoAvailable',
    ALWAYS_REQUIRED: 'alwaysRequired',
  },
  final,
);

/**
 * The order here carries no meaning; trustSettings sets its own by flag bit.
 */
export const SignerTrustSettings = defineConstants(
  'flash.security::SignerTrustSettings',
  { SIGNING: 'signing', CODE_SIGNING: 'codeSigning', PLAYLIST_SIGNING: 'playlistSigning' },
  final,
);

export const CertificateStatus = defineConstants(
  'flash.security::CertificateStatus',
  {
    TRUSTED: 'trusted',
    UNKNOWN: 'unknown',
    INVALID: 'invalid',
    EXPIRED: 'expired',
    NOT_YET_VALID: 'notYetValid',
    PRINCIPAL_MISMATCH: 'principalMismatch',
    UNTRUSTED_SIGNERS: 'untrustedSigners',
    REVOKED: 'revoked',
    INVALID_CHAIN: 'invalidChain',
  },
  { ...final, tags: [api('668')] },
);
