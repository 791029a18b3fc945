/** The styles whose image could not be had: a fallback image stands in for them. */
const broken_style_registry = new Set<string>();

export const mark_broken_style = (style_id: string) => void broken_style_registry.add(style_id);

/** When the style gets another image. */
export const unmark_broken_style = (style_id: string) => void broken_style_registry.delete(style_id);

/** When another project is loaded. */
export const clear_broken_styles = () => broken_style_registry.clear();

export const is_broken_style = (style_id: string) => broken_style_registry.has(style_id);
