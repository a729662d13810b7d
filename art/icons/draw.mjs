// Draws the application's icon, an eye with thorns for lashes, in all sizes: node art/icons/draw.mjs
import { writeFileSync } from 'node:fs';
import { chromium } from 'playwright';
import { findChromium } from '../../tools/chromium.mjs';

const sizes = [48, 72, 96, 128, 144, 192, 256, 512];

/** The lids: two arcs from corner to corner. Thorns stand on them at these parts of the way, the middle ones longest. */
const corners = [76, 436];
const lid = 132;
const places = [0.1, 0.24, 0.37, 0.5, 0.63, 0.76, 0.9];
const thorn = (part, side) => {
  const bend = 4 * part * (1 - part);
  const [x, y] = [corners[0] + part * (corners[1] - corners[0]), 256 - side * lid * bend + side * 10];
  const [tipX, tipY] = [x + (part - 0.5) * 150, y - side * (44 + 44 * bend)];
  // Each flank bows towards the middle of the thorn.
  const flank = foot => `${(x + tipX) / 2 + foot * 4} ${(y + tipY) / 2 + side * 8}`;
  return `M${x - 18} ${y}Q${flank(-1)} ${tipX} ${tipY}Q${flank(1)} ${x + 18} ${y}Z`;
};
const eye = grow =>
  `M${corners[0] - grow} 256Q256 ${256 - 2 * lid - grow} ${corners[1] + grow} 256Q256 ${256 + 2 * lid + grow} ${corners[0] - grow} 256Z`;

const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">
  <defs>
    <radialGradient id="night"><stop stop-color="#6b3f96"/><stop offset="1" stop-color="#24123d"/></radialGradient>
    <radialGradient id="iris"><stop offset=".2" stop-color="#f6ffb0"/><stop offset=".6" stop-color="#5fd35a"/><stop offset="1" stop-color="#11603f"/></radialGradient>
  </defs>
  <rect width="512" height="512" rx="104" fill="url(#night)"/>
  <path d="${places.flatMap(part => [thorn(part, 1), thorn(part, -1)]).join('')}" fill="#d9a441"/>
  <path d="${eye(18)}" fill="#d9a441"/>
  <path d="${eye(-16)}" fill="#fff4dc"/>
  <circle cx="256" cy="256" r="92" fill="url(#iris)" stroke="#24123d" stroke-width="10"/>
  <path d="M256 178Q292 256 256 334Q220 256 256 178Z" fill="#160a26"/>
  <circle cx="290" cy="222" r="17" fill="#fff"/>
</svg>
`;

const folder = new URL('./', import.meta.url);
writeFileSync(new URL('icon.svg', folder), svg);
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
for (const size of sizes) {
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${svg}`);
  writeFileSync(new URL(`${size}.png`, folder), await page.screenshot({ omitBackground: true }));
}
await browser.close();
