import { type MouseEvent, type RefObject, useEffect, useMemo, useReducer, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { get_style_picture } from '#assets/resources/style_url_registry.ts';
import { NameInput } from '#blocks/toolbox/list_panel/name_input.tsx';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { get_scene_shot } from '#document/theatre/scene_view_cache.ts';
import type { TheatreScene } from '#document/theatre/theatre_records.ts';
import { CollMark } from '#features/presence/coll_mark.tsx';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { useEarlyLeave } from '#ui_kit/inputs/use_early_leave.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import {
  add_copy_of_scene,
  move_scene,
  remove_scene,
  rename_scene,
  select_scene,
  update_thumbnail,
} from './scene_commands.ts';

type ThumbnailPanelProps = { scenes: TheatreScene[]; shown_scene?: string; is_open: boolean; close: () => void };

/** The scenes with their images. It comes in from the left, over the stage. */
export function ThumbnailPanel({ scenes, shown_scene, is_open, close }: ThumbnailPanelProps) {
  const text = useText();
  const panel = useRef<HTMLElement>(null);
  const list = useRef<HTMLOListElement>(null);
  const [, show_new_image] = useReducer((count: number) => count + 1, 0);
  useEarlyLeave(panel);
  useClosingByPress(panel, is_open, close);
  const guide = useDragSort(list, {
    item: '.scene-thumbnail',
    except: '.scene-tools, input:focus',
    on_start: () => project_doc_ops.user.set_current_drag('scene'),
    on_sort: move_scene,
  });

  const stage_type = useAppSelector((state) => state.theatre_state.stage_type);
  // biome-ignore lint/correctness/useExhaustiveDependencies: those that were there when the panel was opened
  const old_scenes = useMemo(() => new Set(scenes.map(({ id }) => id)), [is_open]);
  const actor_count = useAppSelector((state) => Object.keys(state.theatre_state.actors).length);
  const styles = useAppSelector((state) => state.theatre_state.styles);
  useEffect(() => {
    if (is_open && shown_scene) list.current?.querySelector('.selected')?.scrollIntoView({ block: 'nearest' });
  }, [is_open, shown_scene]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: an image may be dropped while the panel is open, and a friend's comes late
  useEffect(() => {
    if (!is_open || !shown_scene) return;
    get_stage_facade()
      .all_images_shown()
      .then(() => update_thumbnail(shown_scene))
      .then(show_new_image);
  }, [is_open, shown_scene, actor_count, styles]);

  return (
    <aside
      ref={panel}
      className={is_open ? 'scenes-panel open' : 'scenes-panel'}
      aria-label={text('screen_panel/screen_name')}
      inert={!is_open}
    >
      <ol ref={list} className={`stage-type-${stage_type}`}>
        {scenes.map((scene, index) => (
          <LazyRow key={scene.id} index={index} is_selected={scene.id === shown_scene} className="scene-thumbnail">
            <SceneThumbnail
              scene={scene}
              index={index}
              is_selected={scene.id === shown_scene}
              is_only={scenes.length === 1}
              is_new={is_open && !old_scenes.has(scene.id)}
            />
          </LazyRow>
        ))}
      </ol>
      {guide}
    </aside>
  );
}

type SceneThumbnailProps = {
  scene: TheatreScene;
  index: number;
  is_selected: boolean;
  is_only: boolean;
  /** Added while the panel is open, it waits for its name. */
  is_new: boolean;
};

function SceneThumbnail({ scene, index, is_selected, is_only, is_new }: SceneThumbnailProps) {
  const { id, screen_name, current_style_id } = scene;
  // The image of a friend's background comes late.
  useAppSelector((state) => state.theatre_state.styles[current_style_id]);
  const text = useText();
  const name = useRef<HTMLInputElement>(null);
  const waits_for_name = useRef(is_new);

  useEffect(() => {
    if (!is_selected) name.current?.blur();
    else if (waits_for_name.current) name.current?.focus();
    if (is_selected) waits_for_name.current = false;
  }, [is_selected]);

  const select = () => {
    // A friend has added it.
    waits_for_name.current = false;
    select_scene(id);
  };
  const open_menu = (event: MouseEvent) => {
    event.preventDefault();
    // A finger that taps selected text asks for a menu, too.
    if (document.activeElement === name.current) return;
    app_store.dispatch(
      show_context_menu({
        x: event.clientX,
        y: event.clientY,
        menu_items: [
          // The menu gives the focus back when it has closed.
          {
            text: 'screen_panel/rename',
            data_report: '屏幕-右键改名',
            on_click: () => setTimeout(() => name.current?.focus()),
          },
          { text: 'screen_panel/copy_scene', data_report: '屏幕-展开复制', on_click: () => add_copy_of_scene(id) },
        ],
      }),
    );
  };
  return (
    <li
      className={is_selected ? 'scene-thumbnail selected' : 'scene-thumbnail'}
      onMouseDown={(event) => event.button === 0 && !(event.target as Element).closest('.scene-tools') && select()}
      onContextMenu={open_menu}
    >
      <button
        type="button"
        className="scene-image"
        aria-label={`${index + 1} ${screen_name}`}
        aria-pressed={is_selected}
        data-report-click="屏幕-展开选中"
        onClick={select}
      >
        <img src={get_scene_shot(id) || get_style_picture(current_style_id)} alt="" draggable={false} />
      </button>
      <div className="scene-tools">
        <LegacyButton
          type="dark4"
          width={24}
          height={24}
          tooltip="screen_panel/copy_scene"
          data_report="屏幕-复制屏幕"
          on_click={() => add_copy_of_scene(id)}
        >
          <Icon id="#iconcopy-copy" size={16} />
        </LegacyButton>
        {!is_only && (
          <LegacyButton
            type="dark4"
            width={24}
            height={24}
            tooltip="screen_panel/delete_scene"
            data_report="屏幕-删除屏幕"
            on_click={() => remove_scene(id)}
          >
            <Icon id="#iconicon-delete" size={16} />
          </LegacyButton>
        )}
      </div>
      <div className="scene-title">
        <span>{index + 1}</span>
        <NameInput
          ref={name}
          class_name="scene-name"
          label={text('screen_panel/rename')}
          name={screen_name}
          is_chosen={is_selected}
          on_second_click={() => report_click('屏幕-修改名称')}
          rename={(typed) => {
            rename_scene(id, typed);
            return true;
          }}
        />
      </div>
      <CollMark type={CollElementType.Scene} id={id} />
    </li>
  );
}

/** Besides the panel itself: the buttons above it, and what lies over the editor, such as its menu and its question. */
const KEEPS_OPEN = '.scenes-tool, [is-mask], .ZUI-dialog-wrapper';

function useClosingByPress(panel: RefObject<HTMLElement | null>, is_open: boolean, close: () => void) {
  useEffect(() => {
    if (!is_open) return;
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const close_on_press = ({ target }: Event) => {
      if (!panel.current?.contains(target as Node) && !(target as Element).closest(KEEPS_OPEN)) close();
    };
    window.addEventListener('mousedown', close_on_press, options);
    // It would cover what the keyboard goes on to, after the buttons above it.
    const close_on_tab = (event: KeyboardEvent) => {
      if (event.key === 'Tab' && !(event.target as Element).closest('.scenes-bar')) close_on_press(event);
    };
    window.addEventListener('keyup', close_on_tab, options);
    const close_on_escape = ({ key, target }: KeyboardEvent) => {
      const is_meant = panel.current?.contains(target as Node) || (target as Element).closest('.scenes-tool');
      // A button that is gone after its question leaves the focus nowhere.
      if (key === 'Escape' && (is_meant || target === document.body)) close();
    };
    window.addEventListener('keydown', close_on_escape, { signal: listening.signal });
    return () => listening.abort();
  }, [panel, is_open, close]);
}
