/** The settings panel's pictures: filled areas and lines in a square of 24 units. */
interface Picture {
  areas: string;
  lines: string;
}

const horn = 'M3 9.2v5.6h4.2L12.5 19V5L7.2 9.2z';
const wand = 'M3.5 20.5L13.2 10.8';
/** A star with four points. */
const star = (x: number, y: number, size: number): string => {
  const [long, short] = [size, size * 0.28];
  const points = Array.from({ length: 8 }, (_, i) => {
    const [radius, angle] = [i % 2 ? short * Math.SQRT2 : long, (i * Math.PI) / 4];
    return `${(x + radius * Math.sin(angle)).toFixed(2)} ${(y - radius * Math.cos(angle)).toFixed(2)}`;
  });
  return `M${points.join('L')}z`;
};

const pictures = {
  HORN: { areas: horn, lines: 'M15.6 9.2a4.2 4.2 0 0 1 0 5.6M18.2 6.4a8.2 8.2 0 0 1 0 11.2' },
  HORN2: { areas: horn, lines: 'M15.8 9l6 6M21.8 9l-6 6' },
  EXPAND: { areas: '', lines: 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5' },
  NARROW: { areas: '', lines: 'M9 4v5H4M20 9h-5V4M15 20v-5h5M4 15h5v5' },
  MAGIC: { lines: wand, areas: star(16.8, 7.2, 4.6) },
  MAGIC2: { lines: wand, areas: star(16.8, 7.2, 4.6) + star(7, 6, 3) + star(19, 17, 3) },
} satisfies Record<string, Picture>;

export type IconName = keyof typeof pictures;

export function drawIcon(name: IconName, color: string): SVGElement {
  const make = (tag: string, attributes: Record<string, string>): SVGElement => {
    const made = document.createElementNS('http://www.w3.org/2000/svg', tag) as SVGElement;
    for (const [key, value] of Object.entries(attributes)) made.setAttribute(key, value);
    return made;
  };
  const { areas, lines } = pictures[name];
  const icon = make('svg', { viewBox: '0 0 24 24', width: '100%', height: '100%' });
  const edge = { stroke: color, 'stroke-linecap': 'round', 'stroke-linejoin': 'round' };
  icon.append(make('path', { d: areas, fill: color, 'stroke-width': '1', ...edge }));
  icon.append(make('path', { d: lines, fill: 'none', 'stroke-width': '2.2', ...edge }));
  return icon;
}
