import type { MetaTag } from './class';

/** A metadata tag as it stood above a declaration: `tag('API', { '': '667' })` for [API("667")]. */
export const tag = (name: string, values: Record<string, string>): MetaTag => ({
  n: name,
  c: Object.entries(values)
    .map(([key, value]) => (key ? `${key}="${value}"` : `"${value}"`))
    .join(),
  v: Object.entries(values).map(([k, v]) => ({ k, v })),
});

/** The tag of a class that belongs to the player itself: `native('PointObject', 'PointClass')`. */
export const native = (instance: string | null, cls: string, more: Record<string, string> = {}): MetaTag =>
  tag('native', { ...(instance === null ? {} : { instance }), methods: 'auto', cls, ...more });

/** The player version that brought a class. */
export const version = (number: string): MetaTag => tag('Version', { '': number });

/** The version of the programming interface that brought a class. */
export const api = (number: string): MetaTag => tag('API', { '': number });

/** An event that objects of the class dispatch: `sends('open', 'Event')`. */
export const sends = (name: string, eventClass: string): MetaTag =>
  tag('Event', { name, type: `flash.events.${eventClass}` });
