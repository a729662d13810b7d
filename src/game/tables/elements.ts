/** The elements of attacks; tables hold their places in this list. */
export const elements = ['void', 'melee', 'slash', 'pierce', 'fire', 'ice', 'thunder'] as const;

export type Element = (typeof elements)[number];

export const elementName = (element: int): Element => elements[element] ?? 'void';
