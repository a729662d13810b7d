import { as3 } from '../../kernel/class';
import { classInfo } from '../../kernel/classInfo';
import { slot } from '../../kernel/types';
import { VectorAny } from './VectorAny';
import { vectorInfo } from './vectorInfo';

export type Vector<T = any> = VectorAny<T>;

export interface VectorClass<T> {
  new (length?: uint, fixed?: boolean): Vector<T>;
  readonly prototype: Vector<T>;
  create(...values: unknown[]): Vector<T>;
  from(value: unknown): Vector<T>;
}

interface VectorRow<T> {
  /** What is stored for a written value. */
  coerce: (value: unknown, receiver: object) => T;
  /** What `insertAt` stores, where that differs. */
  insert?: (value: unknown) => T;
  /** What new vectors are filled with, and what reads of nothing give. */
  empty?: T;
}

/**
 * The type of the elements, as the name of the class tells it: "int" of "Vector$int", "flash.geom::Vector3D" of
 * "Vector$flash_DOT_geom_DOT_Vector3D", "__AS3__.vec::Vector$Number" of "Vector$Vector$Number".
 */
function elementOf(qualifiedName: string): string {
  const element = qualifiedName.slice('__AS3__.vec::Vector$'.length);
  if (element.startsWith('Vector$')) return `__AS3__.vec::${element}`;
  return element.replace(/_DOT_/g, '.').replace(/\.(?=\w+$)/, '::');
}

/** Makes and registers a typed vector. Without a row it holds objects of the class in its name, and nulls. */
export function defineVector<T = any>(
  qualifiedName: string,
  { coerce, insert = value => coerce(value, Object), empty }: VectorRow<T> = {
    coerce: slot<T>(elementOf(qualifiedName)) as (value: unknown) => T,
  },
): VectorClass<T> {
  const cls = class extends VectorAny<T> {
    override __coerce(value: unknown, receiver: object): T {
      return coerce(value, receiver);
    }

    override __insert(value: unknown): T {
      return insert(value);
    }
  };
  as3(cls, qualifiedName, { fields: { __empty: empty } as object });
  classInfo[qualifiedName] = vectorInfo(qualifiedName, elementOf(qualifiedName));
  return cls;
}
