/*
 * Defines the operation names as constants registered under an ActionScript class name. The values
 * are plain strings, the kind that `SQLError` takes as its operation, for example `setSavepoint`.
 */
import { defineConstants } from '../../kernel/constants';

export const SQLErrorOperation = defineConstants(
  'flash.errors::SQLErrorOperation',
  {
    ANALYZE: 'analyze',
    ATTACH: 'attach',
    BEGIN: 'begin',
    COMPACT: 'compact',
    COMMIT: 'commit',
    CLOSE: 'close',
    DEANALYZE: 'deanalyze',
    DETACH: 'detach',
    EXECUTE: 'execute',
    OPEN: 'open',
    REENCRYPT: 'reencrypt',
    ROLLBACK: 'rollback',
    SCHEMA: 'schema',
    SET_SAVEPOINT: 'setSavepoint',
    RELEASE_SAVEPOINT: 'releaseSavepoint',
    ROLLBACK_TO_SAVEPOINT: 'rollbackToSavepoint',
  },
  { tags: [{ n: 'API', c: '"661"', v: [{ k: '', v: '661' }] }] },
);
