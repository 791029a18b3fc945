import { type MouseEvent, type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import type { TheatreScene } from '#document/theatre/theatre_records.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { add_copy_of_scene, remove_scene, select_scene } from './scene_commands.ts';
import { hidden_ends, scroll_target } from './strip_scrolling.ts';

type SceneStripProps = { scenes: TheatreScene[]; shown_scene?: string; disable: boolean };

/** A small numbered button for each scene, in one line that scrolls when there are many. */
export function SceneStrip({ scenes, shown_scene, disable }: SceneStripProps) {
  const strip = useRef<HTMLDivElement>(null);
  const [ends, set_ends] = useState({ before: false, after: false });
  const measure = useCallback(() => strip.current && set_ends(hidden_ends(strip.current)), []);
  useEffect(() => {
    const observer = new ResizeObserver(measure);
    if (strip.current) observer.observe(strip.current);
    return () => observer.disconnect();
  }, [measure]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new scene may be out of sight as well
  useLayoutEffect(() => {
    strip.current?.querySelector('.selected')?.scrollIntoView({ inline: 'nearest', block: 'nearest' });
    measure();
  }, [shown_scene, scenes.length]);

  const open_menu = (event: MouseEvent, scene_id: string) => {
    event.preventDefault();
    const copy = () => {
      stop_if_running();
      add_copy_of_scene(scene_id);
    };
    app_store.dispatch(
      show_context_menu({
        x: event.clientX,
        y: event.clientY,
        menu_items: [
          scenes.length > 1 && {
            text: 'screen_panel/delete_scene',
            data_report: '屏幕-右键删除',
            on_click: () => remove_scene(scene_id),
          },
          { text: 'screen_panel/copy_scene', data_report: '屏幕-收起复制', on_click: copy },
        ],
      }),
    );
  };
  return (
    <div className="scene-strip">
      <div
        ref={strip}
        className="scene-buttons"
        onScroll={measure}
        onWheel={({ deltaY, currentTarget }) => currentTarget.scrollBy({ left: deltaY })}
      >
        {scenes.map(({ id, screen_name }, index) => (
          <LazyRow key={id} as="div" index={index} is_selected={id === shown_scene} className="scene-place">
            <LegacyButton
              id={`screen_${index + 1}`}
              classnames="scene-button"
              width={28}
              height={28}
              tooltip={screen_name}
              tooltip_no_intl
              aria-label={`${index + 1} ${screen_name}`}
              data_report="屏幕-收起选中"
              is_selected={id === shown_scene}
              disable={disable}
              on_click={() => select_scene(id)}
              on_context_menu={(event) => open_menu(event, id)}
            >
              {index + 1}
            </LegacyButton>
          </LazyRow>
        ))}
      </div>
      {ends.before && <ScrollButton strip={strip} direction={-1} />}
      {ends.after && <ScrollButton strip={strip} direction={1} />}
    </div>
  );
}

/** After this time a press scrolls for as long as it lasts. */
const PRESS_TIME = 300;

type ScrollButtonProps = { strip: RefObject<HTMLDivElement | null>; direction: 1 | -1 };

function ScrollButton({ strip, direction }: ScrollButtonProps) {
  const text = useText();
  const press = useRef({ timer: 0, frame: 0, was_long: false });
  const release = useCallback(() => {
    clearTimeout(press.current.timer);
    cancelAnimationFrame(press.current.frame);
  }, []);
  useEffect(() => release, [release]);
  const scroll_on = () => {
    press.current.was_long = true;
    strip.current?.scrollBy({ left: direction * 3 });
    press.current.frame = requestAnimationFrame(scroll_on);
  };
  const start_press = () => {
    press.current.was_long = false;
    press.current.timer = window.setTimeout(scroll_on, PRESS_TIME);
  };
  const click = () => {
    if (!strip.current || press.current.was_long) return;
    strip.current.scrollTo({ left: scroll_target(strip.current, direction), behavior: 'smooth' });
  };
  return (
    <button
      type="button"
      className={`scene-scroll ${direction < 0 ? 'before' : 'after'}`}
      aria-label={`${text('screen_panel/screen_name')} ${direction < 0 ? '←' : '→'}`}
      data-report-click={direction < 0 ? '屏幕-左移' : '屏幕-右移'}
      tabIndex={-1}
      onPointerDown={start_press}
      onPointerUp={release}
      onPointerLeave={release}
      {...on_each_press(click)}
    >
      <Icon id={direction < 0 ? '#iconzuola1' : '#iconyoula'} size={14} />
    </button>
  );
}
