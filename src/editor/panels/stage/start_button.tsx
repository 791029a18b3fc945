import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { one_at_a_time } from '#document/one_at_a_time.ts';
import { start_cloud_variables } from '#features/cloud_variables/start_cloud_variables.ts';
import { request_stop, start_work } from '#runtime/control/run_control.ts';
import { action_set_current_scene_start, RunType } from '#runtime/control/run_state.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon, IntlMenu } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { update_thumbnail } from '../scenes/scene_commands.ts';

const start = one_at_a_time(async () => {
  const { current_scene, scenes_order } = app_store.get_state().theatre_state;
  // The run may leave the scene for the first one.
  if (current_scene !== scenes_order[0]) await update_thumbnail(current_scene);
  if (Object.keys(cloud_variable_records()).length > 0) await start_cloud_variables();
  else start_work();
});

const set_start_option = (from_current_scene: boolean) =>
  app_store.dispatch(action_set_current_scene_start(from_current_scene));

/** Starts and stops the project. With several scenes it can start from the one shown. */
export function StartButton() {
  const { run_state, is_start_from_current_scene } = useAppSelector((state) => state.run_state);
  const has_scenes = useAppSelector((state) => state.theatre_state.scenes_order.length > 1);
  const text = useText();
  const is_running = run_state === RunType.global;
  const start_icon = has_scenes && is_start_from_current_scene ? '#icondangqianpingmukaishi' : '#iconicon-play';
  return (
    <div className={class_names('start-button', is_running && 'running')}>
      <button
        type="button"
        data-report-click={is_running ? '舞台-停止' : '舞台-开始'}
        onClick={() => (is_running ? request_stop() : start())}
      >
        <Icon id={is_running ? '#iconicon_stop1' : start_icon} size={16} />
        {text(is_running ? 'stage/stop' : 'stage/start')}
      </button>
      {has_scenes && (
        <div className="start-menu">
          <button type="button" aria-haspopup="menu" aria-label={text('start_menu/start_from_current_screen')}>
            <Icon id="#iconicon_down1" size={16} />
          </button>
          <IntlMenu
            show="on_parent_click"
            position={{ bottom: '100%', right: 0 }}
            checked_style="bar"
            items={[
              {
                text: 'start_menu/start',
                data_report: '舞台-从第一屏幕运行',
                checked: !is_start_from_current_scene,
                on_click: () => set_start_option(false),
              },
              {
                text: 'start_menu/start_from_current_screen',
                data_report: '舞台-从当前屏幕运行',
                checked: is_start_from_current_scene,
                on_click: () => set_start_option(true),
              },
            ]}
          />
        </div>
      )}
    </div>
  );
}
