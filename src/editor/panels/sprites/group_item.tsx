/*
 * Draws one entry of the actor list from ids and a group record. GroupItem builds the rows,
 * ActorOfGroup takes the actor for each id from the store, and GroupTab draws the head of a real
 * group. Only the renaming state lives here, in GroupTab; the fold is read from the record, and
 * set_fold and rename_group are called to change fold and name.
 */
import './group_item.css';
import { type MouseEvent, useContext, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { stop_event } from '#app/utils/elements.ts';
import type { GroupRecord } from '#document/project_document.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { ActorItem } from './entity_item.tsx';
import { get_group_menu } from './entity_menus.ts';
import { EntityNameInput } from './entity_name_input.tsx';
import { rename_group, set_fold } from './group_commands.ts';
import { StylePanelSwitch } from './style_panel_switch.ts';

function ActorOfGroup({ id, is_in_group }: { id: string; is_in_group: boolean }) {
  const actor = useAppSelector((state) => state.theatre_state.actors[id]);
  // An id without an actor in the store leaves its row empty instead of failing.
  return actor && <ActorItem actor={actor} is_in_group={is_in_group} />;
}

type GroupItemProps = {
  group: GroupRecord;
  actor_ids: string[];
  /** How many tabs and cards the list has above it. */
  rows_above: number;
  selected_id: string;
};

/** An actor that stands alone, or a group: its tab, and its actors while it is open. */
export function GroupItem({ group, actor_ids, rows_above, selected_id }: GroupItemProps) {
  const { id, is_group, is_fold } = group;
  // Asks the record and not actor_ids, so the group still counts as selected when the selected
  // actor is filtered out of view. EntityList scrolls to a folded tab by the class that follows
  // from this.
  const holds_selected = group.actors.includes(selected_id);
  // Dragging finds a card by the class "entity" and tells it from a group tab by data-entity-id,
  // so both must stay.
  const cards = actor_ids.map((actor_id, index) => (
    <LazyRow
      key={actor_id}
      as="div"
      index={rows_above + index}
      is_selected={actor_id === selected_id}
      className="entity"
      data-entity-id={actor_id}
    >
      <ActorOfGroup id={actor_id} is_in_group={is_group} />
    </LazyRow>
  ));
  if (!is_group) return cards;
  return (
    <section
      className={class_names('group', is_fold && 'folded', holds_selected && 'group-selected')}
      data-group-id={id}
    >
      <LazyRow as="div" index={rows_above} is_selected={holds_selected} className="group-tab">
        <GroupTab group={group} />
      </LazyRow>
      {!is_fold && cards}
    </section>
  );
}

function GroupTab({ group }: { group: GroupRecord }) {
  const { id, name, is_fold, visible } = group;
  const is_kept_from_students = useAppSelector(
    (state) => state.switch_mode_dialog_states.current_mode === TuitionMode.TEACHER && !visible,
  );
  const [is_renaming, set_renaming] = useState(false);
  const style_panel = useContext(StylePanelSwitch);
  const rename = () => {
    // In a guided project this call leaves the panel open, and renaming starts all the same.
    style_panel.close();
    set_renaming(true);
  };
  const open_menu = (event: MouseEvent) => {
    stop_event(event);
    // The event is already stopped here, so a right click during renaming opens no group menu
    // either.
    if (is_renaming) return;
    const place = { x: event.pageX, y: event.pageY };
    app_store.dispatch(show_context_menu({ ...place, menu_items: get_group_menu(group, rename) }));
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it opens a menu over the button and the name inside
    <header
      className={class_names('group-tab', is_kept_from_students && 'kept-from-students')}
      onContextMenu={open_menu}
    >
      <button type="button" aria-label={name} aria-expanded={!is_fold} onClick={() => set_fold(id, !is_fold)}>
        <Icon id="#iconicon_down1" size={14} rotate={is_fold ? -90 : 0} />
      </button>
      <EntityNameInput
        name={name}
        panel="造型栏"
        is_editing={is_renaming}
        on_edit={rename}
        on_leave={() => set_renaming(false)}
        rename={(typed) => rename_group(id, typed)}
      />
    </header>
  );
}
