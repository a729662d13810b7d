/*
 * Builds the classes of DNS records: a base with the name and ttl, and five classes that add the
 * values of their own kind. The base has to be defined first, since the others are handed it while
 * the module loads.
 */
import { defineRecord } from '../../kernel/defineRecord';

/**
 * All six classes share these options, so a change here reaches the base and its heirs alike.
 */
const record = { takes: false } as const;

/** What a name server tells of a host. */
export const ResourceRecord = defineRecord(
  'flash.net.dns::ResourceRecord',
  Object,
  [
    ['name', 'String', ''],
    ['ttl', 'int'],
  ],
  record,
);

export const ARecord = defineRecord('flash.net.dns::ARecord', ResourceRecord, [['address', 'String', '']], record);

export const AAAARecord = defineRecord(
  'flash.net.dns::AAAARecord',
  ResourceRecord,
  [['address', 'String', '']],
  record,
);

export const MXRecord = defineRecord(
  'flash.net.dns::MXRecord',
  ResourceRecord,
  [
    ['exchange', 'String', ''],
    ['preference', 'int'],
  ],
  record,
);

export const PTRRecord = defineRecord('flash.net.dns::PTRRecord', ResourceRecord, [['ptrdName', 'String', '']], record);

export const SRVRecord = defineRecord(
  'flash.net.dns::SRVRecord',
  ResourceRecord,
  [
    ['priority', 'int'],
    ['weight', 'int'],
    ['port', 'int'],
    ['target', 'String', ''],
  ],
  record,
);
