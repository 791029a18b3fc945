import './entity_item.css';
import { type MouseEvent, useContext, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { stop_event } from '#app/utils/elements.ts';
import { default_screen_style_image } from '#assets/resources/default_resource_images.ts';
import { get_style_data_url, get_style_picture } from '#assets/resources/style_url_registry.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import type { TheatreActor, TheatreScene } from '#document/theatre/theatre_records.ts';
import { select_entity_by_id } from '#editor/frame/select_entity.ts';
import { CollMark } from '#features/presence/coll_mark.tsx';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { remove_actor, remove_background, rename_actor, rename_background } from './entity_commands.ts';
import { get_actor_menu, rename_entry } from './entity_menus.ts';
import { EntityNameInput } from './entity_name_input.tsx';
import { StylePanelSwitch } from './style_panel_switch.ts';

type CardProps = {
  entity: TheatreActor | TheatreScene;
  class_name?: string;
  get_menu: (rename: () => void) => IntlMenuEntry[];
  on_rename: (typed: string) => string | undefined;
  /** None where there is nothing to remove. */
  on_remove?: () => void;
};

function select(id: string) {
  report_click('角色栏-选中角色');
  select_entity_by_id(id, true);
}

/** The card of an actor or a scene: a press shows its scripts. */
function EntityCard({ entity, class_name, get_menu, on_rename, on_remove }: CardProps) {
  const { id, name, visible, current_style_id } = entity;
  const is_selected = useAppSelector((state) => state.theatre_state.current_entity === id);
  // The image may change while the style keeps its id.
  useAppSelector((state) => state.theatre_state.styles[current_style_id]);
  const [is_renaming, set_renaming] = useState(false);
  const style_panel = useContext(StylePanelSwitch);
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const was_selected = useRef(false);
  const text = useText();
  const rename = () => {
    style_panel.close();
    set_renaming(true);
  };
  const toggle_styles = (way = '') => {
    if (style_panel.is_open && is_selected) {
      style_panel.close();
      return;
    }
    if (!style_panel.is_open) report_click(`角色栏-${way}展开造型`);
    if (!is_selected) select(id);
    style_panel.open();
  };

  const open_menu = (event: MouseEvent) => {
    stop_event(event);
    if (is_renaming) return;
    if (!is_selected) select(id);
    app_store.dispatch(show_context_menu({ x: event.pageX, y: event.pageY, menu_items: get_menu(rename) }));
  };
  return (
    <article
      className={class_names(
        'entity',
        is_selected && 'entity-selected',
        is_selected && style_panel.is_open && 'with-styles',
        !visible && 'invisible',
        class_name,
      )}
      data-entity-id={id}
      onMouseDown={({ detail }) => {
        if (detail < 2) was_selected.current = is_selected;
        // Also once more: the frame on the stage may be gone, and the actor out of sight there.
        select(id);
      }}
      // The open panel goes over to an actor that the first click has selected.
      onDoubleClick={() => (was_selected.current || !style_panel.is_open) && toggle_styles('双击')}
      onContextMenu={open_menu}
    >
      <button
        type="button"
        className="entity-image"
        aria-label={name}
        aria-pressed={is_selected}
        onClick={() => !is_selected && select(id)}
      >
        <img
          src={get_style_picture(current_style_id)}
          alt=""
          // A scene's is one at most, and often a photo: the card would be blank for a while.
          decoding={'screen_name' in entity ? 'sync' : 'async'}
          draggable={false}
        />
      </button>
      <EntityNameInput
        name={name}
        panel="角色栏"
        is_editing={is_renaming}
        is_selected={is_selected}
        on_edit={rename}
        on_leave={() => set_renaming(false)}
        rename={on_rename}
      />
      {!visible && (
        <span className="entity-hidden">
          <Icon id="#iconicon_yincang" size={16} />
        </span>
      )}
      <button
        type="button"
        className="entity-unfold"
        aria-label={text('drag_shadow/drag_style_area')}
        aria-expanded={style_panel.is_open && is_selected}
        // Selected already, the actor would seem to have the open panel.
        onMouseDown={(event) => event.stopPropagation()}
        onClick={() => toggle_styles()}
        onDoubleClick={(event) => event.stopPropagation()}
      >
        <Icon id="#iconyoula" size={14} rotate={style_panel.is_open && is_selected ? 180 : 0} />
      </button>
      {on_remove && !is_guided && (
        <button
          type="button"
          className="entity-remove"
          aria-label={text('sprites/delete/delete')}
          data-report-click="角色栏-删除角色"
          onMouseDown={(event) => event.stopPropagation()}
          onClick={on_remove}
          onDoubleClick={(event) => event.stopPropagation()}
        >
          <Icon id="#iconicon_close" size={14} />
        </button>
      )}
      <CollMark type={CollElementType.Entity} id={id} />
    </article>
  );
}

export function ActorItem({ actor, is_in_group }: { actor: TheatreActor; is_in_group: boolean }) {
  const is_kept_from_students = useAppSelector(
    (state) => state.switch_mode_dialog_states.current_mode === TuitionMode.TEACHER && !actor.editable_in_tuition_mode,
  );
  return (
    <EntityCard
      entity={actor}
      class_name={is_kept_from_students ? 'kept-from-students' : undefined}
      get_menu={(rename) => get_actor_menu(actor, is_in_group, rename)}
      on_rename={(typed) => rename_actor(actor.id, typed)}
      on_remove={() => remove_actor(actor.id)}
    />
  );
}

export function SceneItem({ scene }: { scene: TheatreScene }) {
  const has_image = get_style_data_url(scene.current_style_id) !== default_screen_style_image;
  return (
    <EntityCard
      entity={scene}
      class_name="of-scene"
      get_menu={(rename) => [rename_entry(rename)]}
      on_rename={(typed) => rename_background(scene.id, typed)}
      on_remove={has_image ? () => remove_background(scene.id) : undefined}
    />
  );
}
