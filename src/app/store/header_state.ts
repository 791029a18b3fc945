import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

export type FeaturedEvent = { id: string | number; cover_url: string; act_url: string };

/** What the header and the workspace show of featured events. */
export type OperationData = {
  header_act_list: FeaturedEvent[];
  workspace_act: {
    cover_url: string[];
    act_url: string;
    frame_rate: number;
    frame_number: number;
    count_color: string;
    icon: string;
  };
  lastest_act_update_id: string;
};

type HeaderState = { help_pos_x: number; help_pos_y: number; operation_data: OperationData };

export const action_set_help_pos = create_action<{ x: number; y: number }>('header/set_help_pos');
export const action_set_operation_data = create_action<OperationData>('header/set_operation_data');

const initial: HeaderState = {
  help_pos_x: 0,
  help_pos_y: 0,
  operation_data: {
    header_act_list: [],
    workspace_act: { cover_url: [], act_url: '', frame_rate: 0, frame_number: 0, count_color: '', icon: '' },
    lastest_act_update_id: '',
  },
};

export const header_state = create_reducer(initial, (on) => {
  on(action_set_help_pos, (state, { x, y }) => assign_state(state, { help_pos_x: x, help_pos_y: y }));
  on(action_set_operation_data, (state, operation_data) => assign_state(state, { operation_data }));
});
