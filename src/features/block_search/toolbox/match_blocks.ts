import { plain_letters } from '../plain_letters.ts';

/** A menu on a block, or on the value in its input `shadow_input_name`. */
export type FieldPlace = { field_name: string; shadow_input_name?: string };

export type BlockKeywords = {
  /** All that the block shows, without white space. */
  static_kw: string;
  dynamic_kws: (FieldPlace & { options: [text: string, value: string][] })[];
};

/** `index`: the block's place among those searched. `field_data`: the options that it is to show. */
export type ToolboxSearchHit = { index: number; field_data: (FieldPlace & { field_value: string })[] };

const MOST_HITS = 20;

const to_match_text = (text: string) => plain_letters(text).toUpperCase();

/** The first blocks in which every word of the keyword stands, on the block itself or in one of its menus. */
export function match_blocks(blocks: BlockKeywords[], keyword: string): ToolboxSearchHit[] {
  const terms = to_match_text(keyword).split(/\s/).filter(Boolean);
  const hits: ToolboxSearchHit[] = [];
  for (const [index, { static_kw, dynamic_kws }] of blocks.entries()) {
    if (terms.length === 0 || hits.length === MOST_HITS) break;
    const in_menus = terms.map((term) =>
      dynamic_kws.flatMap(({ options, ...place }) => {
        const option = options.find(([text]) => to_match_text(text).includes(term));
        return option ? { ...place, field_value: option[1] } : [];
      }),
    );
    const is_hit = terms.every((term, at) => to_match_text(static_kw).includes(term) || in_menus[at]?.length);
    if (is_hit) hits.push({ index, field_data: in_menus.flat() });
  }
  return hits;
}
