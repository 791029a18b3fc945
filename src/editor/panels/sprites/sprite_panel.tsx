import '#ui_kit/lists/scroll_edges.css';
import './sprite_panel.css';
import { useEffect, useMemo, useRef, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { scroll_into_parent_view } from '#app/utils/elements.ts';
import { clear_toolbox_selection, is_flyout_auto_close, set_flyout_opacity } from '#blocks/toolbox/toolbox_builder.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { select_scene_entity } from '#runtime/control/select_scene_entity.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { is_covered } from '#ui_kit/keep_focus.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useShownScene } from '../scenes/use_shown_scene.ts';
import { StylePanel } from '../styles/style_panel.tsx';
import { AddSpritesMenu } from './add_sprites_menu.tsx';
import { take_dropped_scripts } from './drop_scripts.ts';
import { SceneItem } from './entity_item.tsx';
import { GroupItem } from './group_item.tsx';
import { get_shown_groups } from './shown_groups.ts';
import { StylePanelSwitch } from './style_panel_switch.ts';
import { useEntityDrag } from './use_entity_drag.tsx';

/** The panel with the styles is what counts while it is open. */
const FLYOUT_BEHIND_STYLES = 0.2;

/** While a program runs, the list shows the scene that it is in. Whoever turns to the list goes there, too. */
function go_to_shown_scene() {
  const { run_state } = app_store.get_state().run_state;
  const shown_scene = get_stage_facade().get_current_scene_id();
  if (run_state !== RunType.stop && shown_scene !== undefined) select_scene_entity(shown_scene);
}

/** The actors of the scene on the stage, and the scene itself. */
export function SpritePanel() {
  const [is_adding, set_is_adding] = useState(false);
  const [has_styles, set_has_styles] = useState(false);
  const takes_files = useAppSelector((state) => state.shadow_state.is_show_shadow);
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const panel = useRef<HTMLElement>(null);
  const styles = useMemo(
    () => ({
      is_open: has_styles,
      open() {
        if (is_flyout_auto_close()) clear_toolbox_selection();
        set_has_styles(true);
      },
      // A guided project opens and closes them itself.
      close: () => is_guided || set_has_styles(false),
    }),
    [has_styles, is_guided],
  );
  useEffect(take_dropped_scripts, []);
  useEffect(() => connect_editor_parts({ set_style_panel_open: set_has_styles }), []);
  useEffect(() => {
    if (!has_styles) return;
    set_flyout_opacity(FLYOUT_BEHIND_STYLES);
    return () => set_flyout_opacity(1);
  }, [has_styles]);
  useEffect(() => {
    if (!is_adding) return;
    const close = ({ target }: Event) => panel.current?.contains(target as Node) || set_is_adding(false);
    const close_by_key = ({ key }: KeyboardEvent) => key === 'Escape' && set_is_adding(false);
    const listening = new AbortController();
    const { signal } = listening;
    for (const event of ['pointerdown', 'focusin']) window.addEventListener(event, close, { signal });
    window.addEventListener('keydown', close_by_key, { signal });
    return () => listening.abort();
  }, [is_adding]);
  useEffect(() => {
    // What lies above the editor, such as a menu or a dialog, leaves them open. A press still does what it is for.
    const editor = styles.is_open && panel.current?.closest<HTMLElement>('.editor');
    if (!editor) return;
    const close = ({ target }: Event) => panel.current?.contains(target as Node) || styles.close();
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    editor.addEventListener('pointerdown', close, options);
    // They would cover what the keyboard goes on to.
    editor.addEventListener('keyup', (event) => event.key === 'Tab' && close(event), options);
    return () => listening.abort();
  }, [styles]);
  useEffect(() => {
    if (!styles.is_open || is_adding) return;
    // What lies above takes the key for itself, and so do a field and the workspace.
    const close_by_key = ({ key, target }: KeyboardEvent) =>
      key === 'Escape' &&
      !is_covered(panel.current) &&
      !(target as Element).closest('input, [is-mask], .ZUI-dialog-wrapper, #content_blockly') &&
      styles.close();
    window.addEventListener('keydown', close_by_key);
    return () => window.removeEventListener('keydown', close_by_key);
  }, [styles, is_adding]);
  return (
    <StylePanelSwitch value={styles}>
      <section className="sprite-panel" ref={panel}>
        <StylePanel visible={has_styles || takes_files} />
        <div
          className={class_names('entity-column', is_adding && 'with-add-page')}
          onPointerDownCapture={go_to_shown_scene}
          onClickCapture={go_to_shown_scene}
        >
          <LegacyButton
            type="dark"
            classnames="add-sprites-button"
            width={86}
            height={28}
            tooltip={is_adding ? 'sprites/cancel_add_sprites' : 'sprites/add_sprites'}
            data_report={is_adding ? '角色栏-关闭添加' : '角色栏-添加角色'}
            aria-expanded={is_adding}
            disable={is_guided}
            on_click={() => set_is_adding(!is_adding)}
          >
            <Icon id="#iconicn_character_of" />
            <Icon id="#iconicon_add" size={14} class_name="add-sign" />
          </LegacyButton>
          <EntityList />
          <AddSpritesMenu is_open={is_adding} close={() => set_is_adding(false)} />
        </div>
      </section>
    </StylePanelSwitch>
  );
}

function EntityList() {
  const shown_scene = useShownScene();
  const scene = useAppSelector(({ theatre_state: { scenes, current_scene }, run_state }) => {
    const is_running = run_state.run_state !== RunType.stop;
    return (is_running && scenes[shown_scene ?? '']) || scenes[current_scene];
  });
  const groups = useAppSelector((state) => state.theatre_state.groups);
  const actors = useAppSelector((state) => state.theatre_state.actors);
  const mode = useAppSelector((state) => state.switch_mode_dialog_states.current_mode);
  const shown = useMemo(
    () => get_shown_groups(scene?.group_order ?? [], { groups, actors }, mode),
    [scene, groups, actors, mode],
  );
  const list = useRef<HTMLDivElement>(null);
  // A guided project goes on with the first actor.
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const guide = useEntityDrag(list, is_guided);
  const current_entity = useAppSelector((state) => state.theatre_state.current_entity);
  const group_order = scene?.group_order;
  const last = useRef({ current_entity, group_order });
  useEffect(() => {
    const before = last.current;
    last.current = { current_entity, group_order };
    // Whoever deletes other sprites goes on where they are.
    const is_shorter = Number(group_order?.length) < Number(before.group_order?.length);
    if (is_shorter && current_entity === before.current_entity) return;
    // In a folded group its tab stands for the card.
    const selected = list.current?.querySelector<HTMLElement>('.entity-selected, .folded.group-selected');
    if (selected && list.current) scroll_into_parent_view(selected, list.current);
  }, [current_entity, group_order]);
  let rows = 0;
  const groups_with_place = shown.map((one) => {
    const rows_above = rows;
    rows += one.actor_ids.length + Number(one.group.is_group);
    return { ...one, rows_above };
  });
  return (
    <div className="entity_scroll scroll-edges" ref={list}>
      {/* Another scene's rows come as a whole: one by one, each would look for its place among thousands. */}
      <div key={scene?.id}>
        {groups_with_place.map(({ group, ...item }) => (
          <GroupItem key={group.id} group={group} {...item} selected_id={current_entity} />
        ))}
      </div>
      {scene && <SceneItem scene={scene} />}
      {guide}
    </div>
  );
}
