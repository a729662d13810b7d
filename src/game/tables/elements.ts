/** The elements of attacks; tables hold their places in this list. */
export const elements = ['void', 'melee', 'slash', 'pierce', 'fire', 'ice', 'thunder'] as const;

export type Element = (typeof elements)[number];

export const elementName = (element: int): Element => elements[element] ?? 'void';

/** Nobody resists "void", nor what is no element. */
export const isResisted = (name: string): name is Exclude<Element, 'void'> => elements.indexOf(name as Element) > 0;
