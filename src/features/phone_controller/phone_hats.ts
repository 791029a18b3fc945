/** How what happens on a phone starts scripts. */
import { type EMobile, ESocketEvents } from '#phone_protocol';
import { type Responder, ResponderType, type RuntimeAction, type TriggerFunction, type Vorn } from '#vorn';

/** `value` comes from the phone, and may be anything. */
export type PhoneEvent = { device: EMobile; value?: unknown };

const BUTTON_HAT = 'on_mobile_click_btn';

const BUTTONS = ['A', 'B', 'X', 'Y'];

/**
 * Each button event has a state of its own, since a release and its click, or two players, come in one frame. States
 * are kept, so all buttons that a phone makes up share one.
 */
function button_key(device: unknown, pressed: unknown, event_type: unknown) {
  const name = typeof pressed === 'string' ? pressed.toUpperCase() : undefined;
  return `${device} ${BUTTONS.find((one) => one === name)} ${event_type}`;
}

const gesture =
  (id: string) =>
  ({ device, value }: PhoneEvent): RuntimeAction => ({ namespace: '', id, parameters: { type: value, device } });

const button =
  (event_type: string) =>
  ({ device, value }: PhoneEvent): RuntimeAction => ({
    namespace: '',
    id: BUTTON_HAT,
    value: event_type,
    sub_type: button_key(device, value, event_type),
  });

/** By socket event. */
export const phone_actions = {
  [ESocketEvents.SLIDE]: gesture('on_mobile_slide'),
  [ESocketEvents.SLOPE]: gesture('on_mobile_slope'),
  [ESocketEvents.SHAKE]: gesture('on_mobile_shake'),
  [ESocketEvents.FUNC_BTN_DOWN]: button('keydown'),
  [ESocketEvents.FUNC_BTN_UP]: button('keyup'),
  [ESocketEvents.FUNC_BTN_CLICK]: button('click'),
};

const goes_that_way: TriggerFunction = (actions, direction, device) =>
  actions.some(({ parameters }) => parameters?.type === direction && parameters?.device === device);
const is_shaken: TriggerFunction = (actions, device) => actions.some(({ parameters }) => parameters?.device === device);

const gesture_hats: Record<string, Pick<Responder, 'filter_arg_names' | 'trigger_function'>> = {
  on_mobile_slide: { filter_arg_names: { value: 'type', sub_type: 'mobile' }, trigger_function: goes_that_way },
  on_mobile_slope: { filter_arg_names: { value: 'type', sub_type: 'mobile' }, trigger_function: goes_that_way },
  on_mobile_shake: { filter_arg_names: { value: 'mobile', sub_type: 'none' }, trigger_function: is_shaken },
};

export function register_phone_hats(vorn: Vorn) {
  const registry = vorn.get_registry();
  for (const [id, hat] of Object.entries(gesture_hats)) {
    const action = { namespace: '', id } as const;
    registry.register_action_type(action);
    const respond = { to_action: action, type: ResponderType.Dynamic, entity_specific: true, async: false, ...hat };
    registry.register({ ...action, respond });
  }

  // A responder filters by two fields, and this hat has three.
  const action = { namespace: '', id: BUTTON_HAT } as const;
  const statefulness = { default_value: '', automatic_transitions: 'one_frame', use_sub_type: true } as const;
  registry.register_action_type({ ...action, statefulness });
  registry.register({
    ...action,
    metadata: { restart_when_finished: true },
    domain_function({ mobile, type, btn_event_type }) {
      const query = { action_id: BUTTON_HAT, action_namespace: '', sub_type: button_key(mobile, type, btn_event_type) };
      return vorn.get_runtime_data().get_action_state_value(query) !== '';
    },
  });
}
