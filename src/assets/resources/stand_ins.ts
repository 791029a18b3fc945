/** SVGs that take long to draw, or move, with the bitmaps that are shown in their place. The project keeps the SVGs. */
const stand_ins = new Map<string, string>();

/** Both are data URLs. */
export const show_instead = (url: string, bitmap_url: string) => void stand_ins.set(url, bitmap_url);

/** To be called for whatever draws an image, and for nothing that keeps one. */
export const shown_url = (url: string): string => stand_ins.get(url) ?? url;

export const forget_stand_ins = () => stand_ins.clear();
