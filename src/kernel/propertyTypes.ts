/** The types of properties in the tables that make classes of events and filters. */
import { converterTo, slot, type TypeName, type TypeNamed } from './types';

/** A type with a conversion of its own, or one of which the compiler is to know more than its name tells. */
export interface Conversion<T = any, In = T> {
  /** The type's name in reflection. */
  name: string;
  convert: (value: unknown) => T;
  /** Carries what constructors take; never set. */
  accepts?: In;
}

/** ActionScript's name for the type, or a conversion. */
export type PropertyType = TypeName | Conversion<any, any>;

export type ValueOf<T> = T extends Conversion<infer V, any> ? V : TypeNamed<T>;
/** What a constructor takes for the properties of such rows, which begin with name and type. */
export type Accepted<Rows extends readonly (readonly [string, PropertyType, ...unknown[]])[]> = {
  [I in keyof Rows]?: Rows[I][1] extends Conversion<any, infer In> ? In : TypeNamed<Rows[I][1]>;
};

export const conversionOf = (type: PropertyType): Conversion =>
  typeof type === 'string' ? { name: type, convert: converterTo(type) } : type;

/** An object of a class that this module only names. */
export const object = <T>(qualifiedName: string): Conversion<T | null> => ({
  name: qualifiedName,
  convert: slot<T>(qualifiedName),
});
