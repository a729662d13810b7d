/*
 * Reads the text of each SVG below art/game and expects that no fault is found in it. One walk
 * through the tree collects the elements by id and notes what is wrong with groups and links. Then
 * gradients that refer to others are compared with them.
 */
import { optimize, type XastElement as Element, type XastParent } from 'svgo/browser';
import { expect, test } from 'vitest';
import { elementsOf } from './elements';

const files = import.meta.glob<string>('/art/game/**/*.svg', { query: '?raw', import: 'default', eager: true });
const coordinates = ['x1', 'y1', 'x2', 'y2', 'cx', 'cy', 'r', 'gradientUnits', 'gradientTransform'];

/** What Inkscape 1.2 doesn't show, or lets nobody touch. Debian 12 has it, and newer ones save files that it can read. */
function faultsOf(source: string): string[] {
  const all = new Map<string, Element>();
  const faults: string[] = [];
  const visit = (parent: XastParent, isHidden: boolean): void => {
    for (const element of elementsOf(parent)) {
      const { name, attributes } = element;
      const { id = '' } = attributes;
      all.set(`#${id}`, element);
      if (isHidden && name === 'g')
        faults.push(`"${id}" is in <defs>, where nobody can draw on it: put it beside the others`);
      if (attributes.href && !attributes['xlink:href'])
        faults.push(`<${name} id="${id}" href="${attributes.href}"> is followed only as xlink:href`);
      visit(element, isHidden || name === 'defs');
    }
  };
  // Serves only to parse and walk the file: the plugin returns no visitor, and the resulting text
  // is dropped.
  optimize(source, { plugins: [{ name: 'look', fn: root => visit(root, false) }] });
  // Has to wait for the whole walk, as a gradient may refer to one further down.
  for (const [id, { attributes }] of all) {
    const other = all.get(attributes['xlink:href'] ?? '');
    if (!other?.name.endsWith('Gradient')) continue;
    // If the other has x1 and y2 and this one only x1, y2 is reported.
    const lost = coordinates.filter(key => key in other.attributes && !(key in attributes));
    if (lost.length) faults.push(`the gradient "${id}" needs ${lost.join(', ')} of its own: taken over, they get lost`);
  }
  return faults;
}

test.each(Object.entries(files))('%s can be drawn on in any editor', (_, source) => {
  expect(faultsOf(source)).toEqual([]);
});
