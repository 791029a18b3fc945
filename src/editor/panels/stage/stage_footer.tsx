import type { MouseEvent } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { set_stage_type } from '#document/entities/scenes.ts';
import { StageType } from '#document/stage_size.ts';
import { action_set_grid_visible } from '#document/theatre/theatre_actions.ts';
import {
  HistoryMessageType,
  is_history_preview,
  post_history_message,
} from '#features/cloud/history/history_page_bridge.ts';
import { show_qr_code } from '#features/publishing/share/show_qr_code.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { Icon, IntlMenu, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { enter_full_screen } from './full_screen.ts';
import { StartButton } from './start_button.tsx';

/** The shapes that a stage can have, as the menu lists them. */
const shapes = [
  {
    type: StageType.Landscape_16_9,
    text: 'header/landscape_16_9',
    report: '舞台-横版16:9',
    icon: '#stage_landscape_16_9',
  },
  { type: StageType.Landscape_4_3, text: 'header/landscape_4_3', report: '舞台-横版4:3', icon: '#stage_landscape_4_3' },
  { type: StageType.Vertical, text: 'header/portrait', report: '舞台-竖版', icon: '#stage_portrait' },
];

function set_proportion(type: StageType) {
  stop_if_running();
  set_stage_type(type);
}

function ProportionMenu({ disable }: { disable: boolean }) {
  const stage_type = useAppSelector((state) => state.theatre_state.stage_type);
  const text = useText();
  const shape = shapes.find(({ type }) => type === stage_type);
  return (
    <div className="proportion-menu">
      <LegacyButton
        type="dark4"
        width={32}
        height={32}
        aria-haspopup="menu"
        aria-label={`${text('header/stage_proportion')}: ${text(shape?.text)}`}
        data_report="舞台-切换屏幕比例"
        disable={disable}
      >
        <Icon id={shape?.icon ?? ''} dropdown />
      </LegacyButton>
      {!disable && (
        <IntlMenu
          show="on_parent_click"
          position={{ bottom: '100%', left: 0 }}
          checked_style="bar"
          items={shapes.map(({ type, text, report }) => ({
            text,
            data_report: report,
            checked: type === stage_type,
            on_click: () => set_proportion(type),
          }))}
        />
      )}
    </div>
  );
}

function preview_on_phone(event: MouseEvent) {
  event.stopPropagation();
  if (is_history_preview()) return post_history_message(HistoryMessageType.SHOW_PREVENT_SAVE_TOAST);
  stop_if_running();
  void show_qr_code();
}

/** What belongs to the stage: its shape, its grid, full screen and the start of the project. */
export function StageFooter() {
  const { grid_visible, full_screen } = useAppSelector((state) => state.theatre_state);
  const has_phone_preview = useAppSelector((state) => state.common_state.ui_cfg?.qr_code);
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const tool = (tooltip: string, report: string, icon: string, on_click: (event: MouseEvent) => void, on?: boolean) => (
    <LegacyButton
      type="dark4"
      width={32}
      height={32}
      tooltip={tooltip}
      data_report={report}
      is_selected={on}
      disable={is_guided}
      on_click={on_click}
    >
      <Icon id={icon} />
    </LegacyButton>
  );
  const toggle_grid = () => app_store.dispatch(action_set_grid_visible({ grid_visible: !grid_visible }));
  return (
    <div className="stage-footer">
      {!full_screen && <ProportionMenu disable={is_guided} />}
      {tool('stage/grid', grid_visible ? '舞台-收起坐标' : '舞台-打开坐标', '#stage_grid', toggle_grid, grid_visible)}
      {!full_screen && tool('stage/fullscreen', '舞台-打开全屏', '#stage_full_screen', enter_full_screen)}
      {!full_screen && has_phone_preview && (
        <>
          <hr />
          {tool('stage/share_work', '手机预览', '#iconshoujiyulan', preview_on_phone)}
        </>
      )}
      <StartButton />
    </div>
  );
}
