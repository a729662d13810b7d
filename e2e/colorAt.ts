import type { Page } from 'playwright';

/** The colour on the screen, as "red,green,blue", once it is the expected one; else the last one seen. */
export async function colorAt(page: Page, x: number, y: number, expected: string): Promise<string> {
  for (let tries = 20; ; tries--) {
    const picture = await page.screenshot({ clip: { x, y, width: 1, height: 1 } });
    const color = await page.evaluate(async base64 => {
      const image = new Image();
      image.src = `data:image/png;base64,${base64}`;
      await image.decode();
      const context = document.createElement('canvas').getContext('2d')!;
      context.drawImage(image, 0, 0);
      return context.getImageData(0, 0, 1, 1).data.slice(0, 3).join();
    }, picture.toString('base64'));
    if (color === expected || tries === 0) return color;
  }
}
