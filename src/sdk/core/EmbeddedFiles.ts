const found = import.meta.glob<string>('../files/**', { query: '?raw', import: 'default', eager: true });

/** The files that the SDK carries in its script, by their path, without the mark that some editors put before them. */
const table = new Map(
  Object.entries(found).map(([path, text]) => [path.slice('../files/'.length), text.replace(/^\ufeff/, '')]),
);

export const text = (path: string): string | null => table.get(path.replace(/\\/g, '/').replace('./', '')) ?? null;

export const json = (path: string): unknown => JSON.parse(text(path) ?? '{}');

/** A new block with the file's markup. */
export function html(path: string): HTMLDivElement | null {
  const markup = text(path);
  if (markup === null) return null;
  const element = document.createElement('div');
  element.innerHTML = markup;
  return element;
}

/** A new picture each time. */
export function svg(path: string): SVGSVGElement | null {
  const markup = text(path);
  if (markup === null) return null;
  return new DOMParser().parseFromString(markup, 'image/svg+xml').documentElement as unknown as SVGSVGElement;
}
