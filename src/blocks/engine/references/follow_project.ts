/** Keeps the names and menus on blocks in step with the lists that they are chosen from. */
import { app_store, type RootState } from '#app/store/app_store.ts';
import {
  is_flyout_auto_close_setting_on,
  refresh_category_if_open,
  refresh_toolbox,
} from '#blocks/toolbox/toolbox_builder.ts';
import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import { get_current_entity } from '#document/theatre/theatre_selectors.ts';
import { Plyk } from '#plyk';
import { refresh_reference_labels } from './block_references.ts';

/** Calls back whenever the value changes. Equal lists are the same value. */
function watch<T>(select: (state: RootState) => T, follow: () => void) {
  const read = () => select(app_store.get_state());
  const key_of = (value: T) => (Array.isArray(value) ? value.join() : value);
  let last = read();
  app_store.subscribe(() => {
    const before = last;
    last = read();
    if (last !== before && key_of(last) !== key_of(before)) follow();
  });
}

const lists: [kind: ReferenceKind, select: (state: RootState) => string[]][] = [
  ['style', ({ theatre_state }) => get_current_entity(theatre_state)?.styles ?? []],
  ['audio', ({ audio_order_state }) => audio_order_state],
  ['midimusic', ({ midi_state }) => midi_state.midi_order],
];

/** For as long as the page lives. */
export function init_blockly_subscription() {
  watch(
    ({ theatre_state }) => theatre_state.scenes_order,
    () => {
      // Messages show the number of their scene too.
      for (const block of Plyk.mainWorkspace?.get_all_blocks() ?? []) block.redraw();
      // The first scene has other event blocks than the others.
      refresh_toolbox();
    },
  );
  for (const [kind, select] of lists) watch(select, () => refresh_reference_labels(kind));
  watch(
    ({ theatre_state }) => theatre_state.styles[get_current_entity(theatre_state)?.current_style_id ?? ''],
    () => {
      if (!is_flyout_auto_close_setting_on()) refresh_category_if_open('appearance');
    },
  );
}
