/** What stands between the blocks of a flyout: texts, images and buttons, as XML. */
import { escape_xml } from '#app/utils/texts.ts';
import { Plyk } from '#plyk';

/** Sizes in px. */
type FlyoutButtonSpec = {
  /** Makes it a button: the callback of this name runs when it is pressed, and is told `callback_param`. */
  callback_key?: string;
  callback_param?: string;
  icon?: { url: string; width: number; height: number; margin_right?: number };
  text?: string;
  classname?: string;
  height?: number;
  vertical_padding?: number;
  button_tip?: string;
  title?: string;
  /** Where it stands: `inline` lets the next one follow in the same row. */
  layout?: Record<string, string | number | boolean>;
};

export function flyout_button_xml(spec: FlyoutButtonSpec): string {
  const { callback_key, icon, layout } = spec;
  const attributes = {
    callbackkey: callback_key,
    type: 'normal',
    relation: spec.callback_param,
    img_url: icon?.url,
    img_width: icon?.width,
    img_height: icon?.height,
    img_margin_right: icon?.margin_right,
    text: spec.text,
    'web-class': spec.classname,
    height: spec.height,
    vertical_padding: spec.vertical_padding ?? 12,
    option: spec.button_tip,
    title: spec.title,
    ...layout,
  };
  const written = Object.entries(attributes)
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([name, value]) => ` ${name}="${escape_xml(String(value))}"`);
  return `<${callback_key ? 'button' : 'label'}${written.join('')}/>`;
}

/** A button with a dot before its text: green while its device is connected, else red. */
export function status_button_xml(spec: FlyoutButtonSpec, is_connected: boolean) {
  const dot = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2 2"><circle cx="1" cy="1" r="1" fill="${is_connected ? '#28bd4a' : '#ff472e'}"/></svg>`;
  const icon = { url: `data:image/svg+xml,${encodeURIComponent(dot)}`, width: 10, height: 10, margin_right: 12 };
  return flyout_button_xml({ ...spec, classname: 'blocklyFlyoutText', icon });
}

const ROW_HEIGHT = 25;

/** A line of text in the middle of an empty flyout; further rows stand below it. */
export function label_xml(text: string, classname: string, row = 0): string {
  if (!Plyk.mainWorkspace) return '';
  const top = Plyk.mainWorkspace.get_metrics().viewHeight / 2 + ROW_HEIGHT * row;
  return flyout_button_xml({ text, classname, layout: { position: 'fixed', align: 'center', top } });
}

const LONGEST_ROW = 40;

/** A text that may need several rows, cut between words. */
export function label_rows_xml(text: string, classname: string): string {
  const rows = [''];
  for (const word of text.split(' ')) {
    const longer = `${rows.at(-1)} ${word}`.trim();
    if (longer.length <= LONGEST_ROW || rows.at(-1) === '') rows[rows.length - 1] = longer;
    else rows.push(word);
  }
  return rows.map((row, index) => label_xml(row, classname, index)).join('');
}
