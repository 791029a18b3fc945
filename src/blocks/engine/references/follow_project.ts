/** Keeps the names and menus on blocks in step with the lists that they are chosen from. */
import { get_new_operation_service, NewOperationKey } from '#app/events/service_bus.ts';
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
function watch<T>(select: (state: RootState) => T, follow: (value: T, before: T) => void) {
  const read = () => select(app_store.get_state());
  const key_of = (value: T) => (Array.isArray(value) ? value.join() : value);
  let last = read();
  app_store.subscribe(() => {
    const before = last;
    last = read();
    if (last !== before && key_of(last) !== key_of(before)) follow(last, before);
  });
}

const lists: [kind: ReferenceKind, select: (state: RootState) => string[]][] = [
  ['style', ({ theatre_state }) => get_current_entity(theatre_state)?.styles ?? []],
  ['audio', ({ audio_order_state }) => audio_order_state],
  ['midimusic', ({ midi_state }) => midi_state.midi_order],
];

/** Tells those who wait for something new that the list has grown. */
const announce = (key: string, select: (state: RootState) => string[]) =>
  watch(select, (list, before) => {
    if (list.length > before.length) get_new_operation_service().dispatch(key);
  });

/** For as long as the page lives. */
export function init_blockly_subscription() {
  watch(
    ({ theatre_state }) => theatre_state.scenes_order,
    () => {
      // Messages show the number of their scene too.
      for (const block of Plyk.mainWorkspace?.get_all_blocks() ?? []) block.redraw();
      // The first scene has other event blocks than the others. A co-editor's scene closes no open category.
      refresh_toolbox('', false);
    },
  );
  for (const [kind, select] of lists) watch(select, () => refresh_reference_labels(kind));
  watch(
    ({ theatre_state }) => theatre_state.styles[get_current_entity(theatre_state)?.current_style_id ?? ''],
    () => {
      if (!is_flyout_auto_close_setting_on()) refresh_category_if_open('appearance');
    },
  );
  announce(NewOperationKey.NewVariable, ({ variable_order_state }) => variable_order_state);
  announce(NewOperationKey.NewAudio, ({ audio_order_state }) => audio_order_state);
}
