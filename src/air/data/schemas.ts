/** What databases tell of themselves and of their answers. */
import { defineConstants } from '../../kernel/constants';
import { defineRecord } from '../../kernel/defineRecord';
import { api } from '../../kernel/metaTags';

/**
 * Shared by every record in this file, so a change here reaches all of them.
 */
const record = { readonly: true, meta: [api('661')] } as const;
/**
 * A function, not a literal: one array written into the lists below would be a single object for
 * whatever takes it as its default.
 */
const emptyList = (): unknown[] => [];

/**
 * data starts as null, not as an empty list like the fields of SQLSchemaResult, so readers must
 * allow for null.
 */
export const SQLResult = defineRecord(
  'flash.data::SQLResult',
  Object,
  [
    ['data', 'Array', null],
    ['rowsAffected', 'uint', 0],
    ['complete', 'Boolean', true],
    ['lastInsertRowID', 'Number', 0, '_rowID'],
  ],
  record,
);

export const SQLSchemaResult = defineRecord(
  'flash.data::SQLSchemaResult',
  Object,
  [
    ['tables', 'Array', emptyList],
    ['views', 'Array', emptyList],
    ['indices', 'Array', emptyList],
    ['triggers', 'Array', emptyList],
  ],
  record,
);

/**
 * Must stay above the index, trigger and table records: they name it as their base, and a const
 * can't be read before its line has run.
 */
export const SQLSchema = defineRecord(
  'flash.data::SQLSchema',
  Object,
  [
    ['database', 'String', undefined, '_db'],
    ['name', 'String'],
    ['sql', 'String'],
  ],
  record,
);

export const SQLIndexSchema = defineRecord('flash.data::SQLIndexSchema', SQLSchema, [['table', 'String']], record);

export const SQLTriggerSchema = defineRecord('flash.data::SQLTriggerSchema', SQLSchema, [['table', 'String']], record);

export const SQLTableSchema = defineRecord(
  'flash.data::SQLTableSchema',
  SQLSchema,
  [['columns', 'Array', emptyList]],
  record,
);

/**
 * Adds no field of its own: columns comes from SQLTableSchema, and database, name and sql from
 * SQLSchema beyond it.
 */
export const SQLViewSchema = defineRecord('flash.data::SQLViewSchema', SQLTableSchema, [], record);

export const SQLColumnSchema = defineRecord(
  'flash.data::SQLColumnSchema',
  Object,
  [
    ['name', 'String'],
    ['primaryKey', 'Boolean'],
    ['allowNull', 'Boolean'],
    ['autoIncrement', 'Boolean', undefined, '_autoInc'],
    ['dataType', 'String'],
    ['defaultCollationType', 'String', undefined, '_collSeq'],
  ],
  record,
);

const tags = { tags: [api('661')] };

export const SQLMode = defineConstants(
  'flash.data::SQLMode',
  { CREATE: 'create', READ: 'read', UPDATE: 'update' },
  tags,
);

export const SQLCollationType = defineConstants(
  'flash.data::SQLCollationType',
  { BINARY: 'binary', NO_CASE: 'noCase' },
  tags,
);

export const SQLColumnNameStyle = defineConstants(
  'flash.data::SQLColumnNameStyle',
  { DEFAULT: 'default', LONG: 'long', SHORT: 'short' },
  tags,
);

/**
 * Unlike the three sets above, this one is given no tags.
 */
export const SQLTransactionLockType = defineConstants('flash.data::SQLTransactionLockType', {
  DEFERRED: 'deferred',
  EXCLUSIVE: 'exclusive',
  IMMEDIATE: 'immediate',
});
