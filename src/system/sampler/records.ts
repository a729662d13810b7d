/*
 * Declares the classes in which a sampler's findings would be written down; nothing here fills
 * them in. The two object samples build on Sample, and ClassFactory holds the classes themselves,
 * so both need the earlier declarations to have run first.
 */
import { as3 } from '../../kernel/class';
import { defineRecord } from '../../kernel/defineRecord';
import { defineSurface, surface } from '../../kernel/surface';

const fields = { prefix: '', takes: false } as const;

/** What a sampler would note down. */
export const Sample = defineRecord(
  'flash.sampler::Sample',
  Object,
  [
    ['time', 'Number'],
    ['stack', 'Array'],
  ],
  fields,
);

export const DeleteObjectSample = defineRecord(
  'flash.sampler::DeleteObjectSample',
  Sample,
  [
    ['id', 'Number'],
    ['size', 'Number'],
  ],
  fields,
);

/**
 * The surface adds two members on top of Sample before the record adds its own fields. In a new
 * sample size is 0, being an accessor, while object is undefined, as it stands under empty.
 */
export const NewObjectSample = defineRecord(
  'flash.sampler::NewObjectSample',
  surface(Sample, { empty: { object: 'readonly *' }, accessors: { size: 'readonly Number' } }),
  [
    ['id', 'Number'],
    ['type', 'Class'],
  ],
  fields,
);

export const ScriptMember = defineRecord(
  'flash.sampler::ScriptMember',
  Object,
  [
    ['propertyName', 'QName'],
    ['id', 'Number'],
  ],
  fields,
);

export class StackFrame {
  static {
    as3(this, 'flash.sampler::StackFrame');
  }

  name: string | null = null;
  file: string | null = null;
  line: uint = 0;
  scriptID: number = NaN;

  toString(): string {
    // A null or empty file leaves the brackets out: 'run()', but 'run()[A.as:0]' once file is
    // 'A.as' and line is still 0.
    return `${this.name}()${this.file ? `[${this.file}:${this.line}]` : ''}`;
  }
}

export class ClassFactory {
  static {
    as3(this, 'flash.sampler::ClassFactory');
  }

  static readonly StackFrameClass = StackFrame;
  static readonly SampleClass = Sample;
  static readonly DeleteObjectSampleClass = DeleteObjectSample;
  static readonly NewObjectSampleClass = NewObjectSample;
}

/**
 * The package function getSize does answer, but the getSize here is listed as missing.
 */
export const ScriptSampler = defineSurface('flash.sampler::ScriptSampler', Object, {
  static: {
    missing: {
      getType: ['*', '*'],
      getSize: ['Number', '*'],
      getMembers: ['*', '*'],
      getInvocationCount: ['Number', '*'],
      getName: ['String', '*'],
      getFilename: ['String', '*'],
    },
  },
});
