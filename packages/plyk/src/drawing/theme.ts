// Colours of the blocks. `fill` is the body, `stroke` the outline of statements, `edge` the lighter outline of values
// and conditions, `dark` the ground of menus and the pressed body, `light` an empty condition.

export type BlockColours = { fill: string; stroke: string; edge: string; dark: string; light: string };

const colours = (fill: string, stroke: string, edge: string, dark: string, light: string): BlockColours => ({
  fill,
  stroke,
  edge,
  dark,
  light,
});

const incompatible_colours = colours('#7D7F8A', '#60626C', '#B8B9BF', '#6A6C76', '#E8E9ED');

/** White text reaches at least 3:1 on every body and 4.2:1 on every menu. */
export const hue_colours: Record<string, BlockColours> = {
  EVENTS_HUE: colours('#4D78E6', '#375BBB', '#9DB5F1', '#3D65CC', '#E0EAFE'),
  CONTROL_HUE: colours('#1C97D3', '#0278AB', '#82C6E7', '#0183BA', '#D5EEFE'),
  ACTIONS_HUE: colours('#DB4F1D', '#B13702', '#EB9E83', '#C13D03', '#FEE3DA'),
  APPEARANCE_HUE: colours('#D655A6', '#AE3D85', '#E8A2CE', '#BD4391', '#FEDFF0'),
  SOUND_HUE: colours('#7343C9', '#56299E', '#B298E1', '#6130AF', '#EBE6FF'),
  PEN_HUE: colours('#AC3469', '#851B4D', '#D18FAD', '#942257', '#FFE0EA'),
  SENSING_HUE: colours('#37A05B', '#207F43', '#91CBA5', '#248B4A', '#D7F2DC'),
  LOGIC_HUE: colours('#0B6E62', '#034F46', '#79AFA9', '#015A50', '#D8EFEB'),
  MATH_HUE: colours('#1B8C80', '#006C62', '#82C0B9', '#02776D', '#D5F0EB'),
  TEXTS_HUE: colours('#1C86A0', '#02677D', '#82BCCB', '#05728A', '#D5EFF7'),
  VARIABLES_HUE: colours('#D38000', '#AA6602', '#E7B973', '#B26B01', '#FDE5CE'),
  LISTS_HUE: colours('#C28300', '#9B6803', '#DDBB73', '#A67003', '#FAE6CD'),
  PROCEDURES_HUE: colours('#4B5080', '#32365E', '#9C9FB9', '#3A3E6B', '#E5E8FA'),
  PHYSICS_HUE: colours('#C5303A', '#9B1524', '#DF8D93', '#AB1B2A', '#FFE2E0'),
  CLOUD_HUE: colours('#3B7FA8', '#246184', '#93B9CF', '#2A6C92', '#D9EDFA'),
  CLOUD_LIST_HUE: colours('#2F6C92', '#184F70', '#8DAEC3', '#1E597D', '#DAECFA'),
  ADVANCED_HUE: colours('#66708A', '#4B546A', '#ABB0BF', '#545D76', '#E6E9F2'),
  AI_HUE: colours('#5B5BD6', '#4340AB', '#A5A5E8', '#4B48BC', '#E4E8FE'),
  AI_GAME_HUE: colours('#5B5BD6', '#4340AB', '#A5A5E8', '#4B48BC', '#E4E8FE'),
  AI_COGNITIVE_HUE: colours('#8A4FB8', '#6A3691', '#BF9ED8', '#763DA0', '#F1E3FF'),
  CAMERA_HUE: colours('#17857C', '#03655E', '#7FBCB7', '#067068', '#D6F0EC'),
  CAMERA_QRCODE_HUE: colours('#17857C', '#03655E', '#7FBCB7', '#067068', '#D6F0EC'),
  VIDEO_HUE: colours('#B5447F', '#8E2C61', '#D698B9', '#9D336C', '#FFE0ED'),
  BLUE_6: colours('#2B62C4', '#16469A', '#8AA9DF', '#1B4FAB', '#DEEAFE'),
  INCOMPATIBLE_HUE: incompatible_colours,
};

export const shared_colours = {
  slot: '#FFFFFF',
  slot_text: '#33313B',
  slot_arrow: '#7A7686',
  disabled: '#8E909B',
  disabled_stripe: '#989AA5',
  disabled_stroke: '#7B7D88',
  landing: '#FFE08A',
  running: '#FFB020',
  error: '#E5253A',
} as const;

/** What stands in for the colours of a block that cannot run. */
export const disabled_colours = colours(
  shared_colours.disabled,
  shared_colours.disabled_stroke,
  shared_colours.disabled_stroke,
  '#7B7D88',
  '#D5D6DB',
);

export type NoteTheme = 'BLUE_COMMENT' | 'GREEN_COMMENT' | 'YELLOW_COMMENT' | 'RED_COMMENT';

export const note_colours: Record<NoteTheme, { paper: string; head: string }> = {
  BLUE_COMMENT: { paper: '#E1EBFF', head: '#B9D0FF' },
  GREEN_COMMENT: { paper: '#DFF4E4', head: '#B2E3BF' },
  YELLOW_COMMENT: { paper: '#FFF3CF', head: '#FFDF8C' },
  RED_COMMENT: { paper: '#FFE6E1', head: '#FFC2B8' },
};

/** Measures that the page's own pop-ups keep to as well. In px at scale 1. */
export const renderer = {
  /** Between a field and what opens beside it. */
  STATEMENT_ROW_PADDING_Y_TO_FIELD: 6,
} as const;

const by_fill = new Map(Object.values(hue_colours).map((entry) => [entry.fill, entry]));

/** Mixes towards black (below 0) or white (above 0). */
function shade(colour: string, amount: number) {
  const target = amount < 0 ? 0 : 255;
  const channel = (index: number) => {
    const value = Number.parseInt(colour.slice(1 + index * 2, 3 + index * 2), 16);
    return Math.round(value + (target - value) * Math.abs(amount))
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(0)}${channel(1)}${channel(2)}`.toUpperCase();
}

/** The colours that belong to a hue key or to a body colour. Colours outside the table get shades of their own. */
export function block_color(hue_or_fill: string): BlockColours {
  const named = hue_colours[hue_or_fill];
  if (named) return named;
  const fill = hue_or_fill.toUpperCase();
  const known = by_fill.get(fill);
  if (known) return known;
  const made = /^#[0-9A-F]{6}$/.test(fill)
    ? colours(fill, shade(fill, -0.25), shade(fill, 0.45), shade(fill, -0.17), shade(fill, 0.85))
    : incompatible_colours;
  by_fill.set(fill, made);
  return made;
}
