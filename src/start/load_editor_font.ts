import { Plyk } from '#plyk';

/**
 * Brings the editor's font to computers that lack it. The browser fetches only the parts whose characters are shown;
 * blocks are measured again when one has arrived.
 */
export async function load_editor_font() {
  document.fonts.addEventListener('loadingdone', () => {
    if (Plyk.mainWorkspace) Plyk.utils.svg_resize(Plyk.mainWorkspace);
  });
  await import('@fontsource-variable/noto-sans-sc/wght.css');
}
