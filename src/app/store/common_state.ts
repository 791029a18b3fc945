import type { UiConfig } from '#app/config/ui_config_variants.ts';
import { assign_state, create_action, create_reducer, merge_deep } from '#app/store/actions.ts';
import type { HostData, MobileList } from '#phone_protocol';
import { type ColorTheme, get_stored_theme } from '../themes/themes.ts';

/** How far the generation of a teaching plan has come. */
type LoadingState = 'not_start' | 'loading_teach_plan' | 'load_done' | 'cancel_loading_teach_plan';

/** The phone-controller server as the editor knows it. */
export type ControllerServerData = HostData & {
  mobile_list: MobileList;
  /** No server could be started. */
  web_not_maker: boolean;
};

export type PartialUiConfig = {
  [K in keyof UiConfig]?: UiConfig[K] extends object ? Partial<UiConfig[K]> : UiConfig[K];
};

/** Facts about the whole editor that belong to no panel. */
type CommonState = {
  loading_state: LoadingState;
  loading_teach_plan_progress: { all_teach_plan_item: number; completed_teach_plan_item: number };
  theme: ColorTheme;
  /** Absent until the editor has chosen a variant. */
  ui_cfg?: UiConfig;
  server_data: ControllerServerData;
};

export const cancel_loading_teach_plan = create_action('tavlon/cloud/cancel_loading_teach_plan');
export const set_loading_state = create_action<{ loading_state: LoadingState }>('tavlon/cloud/set_loading_state');
export const set_teach_plan_item_amount = create_action<number>('tavlon/cloud/set_teach_plan_item_amount');
export const set_completed_teach_plan_item = create_action<number>('tavlon/cloud/set_completed_teach_plan_item');
export const set_theme = create_action<ColorTheme>('tavlon/common/set_theme');
export const init_ui_config = create_action<UiConfig>('tavlon/common/init_ui_config');
/** Lays switches over the active ones; what it does not name stays. */
export const set_ui_config = create_action<PartialUiConfig>('tavlon/common/set_ui_config');
export const set_server_data = create_action<Partial<ControllerServerData>>('tavlon/common/set_server_data');

const initial: CommonState = {
  loading_state: 'not_start',
  loading_teach_plan_progress: { all_teach_plan_item: 0, completed_teach_plan_item: 0 },
  theme: get_stored_theme(),
  server_data: { mobile_list: {}, ip: '', port: '', wifi: '', web_not_maker: false },
};

const set_progress = (state: CommonState, patch: Partial<CommonState['loading_teach_plan_progress']>) =>
  assign_state(state, { loading_teach_plan_progress: { ...state.loading_teach_plan_progress, ...patch } });

export const common_state = create_reducer(initial, (on) => {
  on(set_loading_state, (state, { loading_state }) => assign_state(state, { loading_state }));
  on(set_teach_plan_item_amount, (state, all_teach_plan_item) => set_progress(state, { all_teach_plan_item }));
  on(set_completed_teach_plan_item, (state, completed_teach_plan_item) =>
    set_progress(state, { completed_teach_plan_item }),
  );
  on(set_theme, (state, theme) => assign_state(state, { theme }));
  on(init_ui_config, (state, ui_cfg) => assign_state(state, { ui_cfg }));
  on(set_ui_config, (state, patch) =>
    assign_state(state, { ui_cfg: merge_deep(state.ui_cfg ?? {}, patch) as UiConfig }),
  );
  on(set_server_data, (state, patch) => assign_state(state, { server_data: { ...state.server_data, ...patch } }));
});
