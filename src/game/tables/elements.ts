/** What units resist more or less. */
export const resisted = ['melee', 'slash', 'pierce', 'fire', 'ice', 'thunder'] as const;

export type Resisted = (typeof resisted)[number];

/** The elements of attacks; tables hold their places in this list. */
export const elements = ['void', ...resisted] as const;

export type Element = (typeof elements)[number];

export const elementName = (element: int): Element => elements[element] ?? 'void';

/** Nobody resists "void", nor what is no element. */
export const isResisted = (name: string): name is Resisted => elements.indexOf(name as Element) > 0;
