const loads = new Map<string, Promise<void>>();

/** The families that are ready to draw with. */
export const loaded_fonts = new Set<string>();

async function add_font(family: string, url: string) {
  const face = new FontFace(family, `url(${JSON.stringify(url)})`);
  // Added before it loads, so that the page's "loadingdone" tells whoever has measured texts.
  document.fonts.add(face);
  try {
    await face.load();
    loaded_fonts.add(family);
  } catch (error) {
    document.fonts.delete(face);
    loads.delete(family);
    throw error;
  }
}

/** Loads a font family once. Rejects when it cannot be loaded; the next call tries again. */
export function load_font(family: string, url: string): Promise<void> {
  const load = loads.get(family) ?? add_font(family, url);
  loads.set(family, load);
  return load;
}
