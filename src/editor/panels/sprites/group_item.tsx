import './group_item.css';
import { type MouseEvent, useContext, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { stop_event } from '#app/utils/elements.ts';
import type { GroupRecord } from '#document/project_document.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { ActorItem } from './entity_item.tsx';
import { get_group_menu } from './entity_menus.ts';
import { EntityNameInput } from './entity_name_input.tsx';
import { rename_group, set_fold } from './group_commands.ts';
import { StylePanelSwitch } from './style_panel_switch.ts';

function ActorOfGroup({ id, is_in_group }: { id: string; is_in_group: boolean }) {
  const actor = useAppSelector((state) => state.theatre_state.actors[id]);
  return actor && <ActorItem actor={actor} is_in_group={is_in_group} />;
}

/** An actor that stands alone, or a group: its tab, and its actors while it is open. */
export function GroupItem({ group, actor_ids }: { group: GroupRecord; actor_ids: string[] }) {
  const { id, is_group, is_fold, visible } = group;
  const holds_selected = useAppSelector((state) => group.actors.includes(state.theatre_state.current_entity));
  const is_kept_from_students = useAppSelector(
    (state) => state.switch_mode_dialog_states.current_mode === TuitionMode.TEACHER && !visible,
  );
  const cards = actor_ids.map((actor_id) => <ActorOfGroup key={actor_id} id={actor_id} is_in_group={is_group} />);
  if (!is_group) return cards;
  return (
    <section
      className={class_names('group', is_fold && 'folded', holds_selected && 'group-selected')}
      data-group-id={id}
    >
      <GroupTab group={group} class_name={is_kept_from_students ? 'kept-from-students' : undefined} />
      {!is_fold && cards}
    </section>
  );
}

function GroupTab({ group, class_name }: { group: GroupRecord; class_name?: string }) {
  const { id, name, is_fold } = group;
  const [is_renaming, set_renaming] = useState(false);
  const style_panel = useContext(StylePanelSwitch);
  const rename = () => {
    style_panel.close();
    set_renaming(true);
  };
  const open_menu = (event: MouseEvent) => {
    stop_event(event);
    if (is_renaming) return;
    const place = { x: event.pageX, y: event.pageY };
    app_store.dispatch(show_context_menu({ ...place, menu_items: get_group_menu(group, rename) }));
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it opens a menu over the button and the name inside
    <header className={class_names('group-tab', class_name)} onContextMenu={open_menu}>
      <button type="button" aria-label={name} aria-expanded={!is_fold} onClick={() => set_fold(id, !is_fold)}>
        <Icon id="#iconicon_down1" size={14} rotate={is_fold ? -90 : 0} />
      </button>
      <EntityNameInput
        name={name}
        panel="造型栏"
        is_editing={is_renaming}
        on_edit={rename}
        on_leave={(typed) => {
          set_renaming(false);
          rename_group(id, typed);
        }}
      />
    </header>
  );
}
