import { page_storage } from '#app/utils/page_storage.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { fontOf, fontStack, type PainterFont } from './painter_fonts.ts';

const FONT_TIMEOUT = 20_000;

const storageKey = (font: PainterFont) => `FONT_LOADED_${font.name}`;

/** It has been fetched on this computer before, so the browser is likely to have it without a network. */
export const isFontLoaded = (font: PainterFont) => !font.load || page_storage.get(storageKey(font)) !== undefined;

/** Resolves when `content` can be drawn in the font. A font that has failed is fetched again the next time. */
export async function loadFont(font: PainterFont, content: string) {
  const load = font.load?.() ?? Promise.resolve();
  const family = font.load ? `"${font.declaredAs ?? font.name}"` : fontStack(font);
  await unless_aborted(
    AbortSignal.timeout(FONT_TIMEOUT),
    load.then(() => document.fonts.load(`1em ${family}`, content)),
  );
  if (font.load) page_storage.set(storageKey(font), 'true');
}

/** A text whose font cannot be had is drawn in the fallback. */
export const loadFontsOf = (texts: { fontFamily: string; content: string }[]) =>
  Promise.allSettled(
    texts.map((text) => {
      const font = fontOf(text);
      return font && loadFont(font, text.content);
    }),
  );
