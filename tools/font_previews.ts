// Draws the titles of the painter's fonts for its font menu: npx tsx tools/font_previews.ts
import { chromium } from 'playwright-core';
import { createServer } from 'vite';
import { find_chromium } from './chromium.ts';

const server = await (await createServer({ logLevel: 'warn', server: { port: 0 } })).listen();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ deviceScaleFactor: 2 });
  await page.route('**/previews', (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }));
  await page.goto(`${server.resolvedUrls?.local[0]}previews`);
  const names: string[] = await page.evaluate(`(async () => {
    const { painter_fonts, fontStack } = await import('/src/features/painter/fonts/painter_fonts.ts');
    const titles = painter_fonts.flatMap((font) => [
      { font, id: font.name, textContent: font.title },
      { font, id: font.name + '-latin', textContent: font.latinTitle },
    ]);
    for (const { font, id, textContent } of titles) {
      await font.load?.();
      await document.fonts.load('17px ' + fontStack(font), textContent);
      const title = Object.assign(document.createElement('div'), { id, textContent });
      title.style.cssText = 'width: fit-content; color: #333; font: 17px/24px ' + fontStack(font);
      document.body.append(title);
    }
    return titles.map(({ id }) => id);
  })()`);
  for (const name of names) {
    await page
      .locator(`#${name}`)
      .screenshot({ path: `src/features/painter/fonts/previews/${name}.png`, omitBackground: true });
  }
} finally {
  await browser.close();
  await server.close();
}
