import './scenes_manage_bar.css';
import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { action_set_full_screen, action_set_show_thumbnail_panel_state } from '#document/theatre/theatre_actions.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { remember_last_entities } from './remember_last_entities.ts';
import { add_scene } from './scene_commands.ts';
import { SceneStrip } from './scene_strip.tsx';
import { ThumbnailPanel } from './thumbnail_panel.tsx';
import { useShownScene } from './use_shown_scene.ts';

const set_open = (show_thumbnail_panel: boolean) =>
  app_store.dispatch(action_set_show_thumbnail_panel_state({ show_thumbnail_panel }));
const close_panel = () => set_open(false);

const leave_full_screen = () => void app_store.dispatch(action_set_full_screen({ full_screen: false }));

function FullScreenBar() {
  useEffect(() => {
    // An open menu or question takes the key for itself.
    const leave_by_key = ({ key, target, defaultPrevented }: KeyboardEvent) => {
      if (key !== 'Escape' || defaultPrevented || (target as Element).closest('[is-mask], .ZUI-dialog-wrapper')) return;
      leave_full_screen();
    };
    window.addEventListener('keydown', leave_by_key);
    return () => window.removeEventListener('keydown', leave_by_key);
  }, []);
  return (
    <div className="scenes-bar">
      <LegacyButton
        type="dark4"
        classnames="leave-full-screen"
        width={32}
        height={32}
        tooltip="stage/fullscreen"
        aria-pressed
        data_report="舞台-收起全屏"
        on_click={leave_full_screen}
      >
        <Icon id="#iconquanpingoff" />
      </LegacyButton>
    </div>
  );
}

/** The scenes of the project, above the stage: as numbers, or as images in a panel over the stage. */
export function ScenesManageBar() {
  const scenes_order = useAppSelector((state) => state.theatre_state.scenes_order);
  const scenes = useAppSelector((state) => state.theatre_state.scenes);
  const full_screen = useAppSelector((state) => state.theatre_state.full_screen);
  const is_open = useAppSelector((state) => state.theatre_state.show_thumbnail_panel);
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const shown_scene = useShownScene();
  useEffect(remember_last_entities, []);
  const listed = scenes_order.flatMap((id) => scenes[id] ?? []);

  if (full_screen) return <FullScreenBar />;
  return (
    <div className="scenes-bar">
      <LegacyButton
        type="dark4"
        classnames="scenes-tool"
        width={32}
        height={32}
        tooltip="screen_panel/screen_name"
        data_report="屏幕-展开"
        aria-expanded={is_open}
        disable={is_guided}
        on_click={() => set_open(!is_open)}
      >
        <Icon id="#iconicon_pingmuzhankai" />
      </LegacyButton>
      <SceneStrip scenes={listed} shown_scene={shown_scene} disable={is_guided} />
      <LegacyButton
        type="dark4"
        classnames="scenes-tool"
        width={28}
        height={28}
        tooltip="screen_panel/add_scene"
        data_report={is_open ? '屏幕-展开添加' : '屏幕-添加屏幕'}
        disable={is_guided}
        on_click={add_scene}
      >
        <Icon id="#iconicon_add" size={16} />
      </LegacyButton>
      <ThumbnailPanel scenes={listed} shown_scene={shown_scene} is_open={is_open} close={close_panel} />
    </div>
  );
}
