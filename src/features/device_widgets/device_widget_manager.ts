/** Holds the live widgets, and joins them to the runtime. */
import { load_once } from '#app/utils/load_once.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { ResponderType, type TriggerFunction } from '#vorn';
import { is_choice, type WidgetEvent, type WidgetInfo, widget_block_type } from './widget_info.ts';
import { widget_registry } from './widget_registry.ts';

function forward_event({ type, groups }: WidgetInfo, event: WidgetEvent) {
  const spec = groups.flat().find((one) => one.type === 'event' && one.key === event.type);
  if (!spec) return;
  const [value, sub_type] = spec.params.map(({ key }) => event[key]);
  const id = widget_block_type(type, spec.key);
  get_vorn().get_runtime_manager().send_action({ namespace: '', id, value, sub_type });
}

/** Made on first use, it lives as long as the page. */
const get_instance = load_once((type: string) => {
  const { info, create } = widget_registry.get(type);
  return create((event) => forward_event(info, event));
});

export const device_widget_manager = {
  connect: async (type: string, path?: string) => (await get_instance(type)).connect(path),
  disconnect: async (type: string) => (await get_instance(type)).disconnect(),
  block_call: async (type: string, key: string, args: Record<string, unknown>) =>
    (await get_instance(type)).operations[key]?.(args),
};

const is_reported: TriggerFunction = (actions, value, sub_type) =>
  actions.some((action) => (!is_choice(value) || action.value === value) && action.sub_type === sub_type);

/** Registers a widget's event blocks, and gives the functions of the others. */
export function widget_functions({ vorn }: FunctionParts, { type, groups }: WidgetInfo): FunctionTable {
  const registry = vorn.get_registry();
  const functions: FunctionTable = {};
  for (const spec of groups.flat()) {
    const action = { namespace: '', id: widget_block_type(type, spec.key) } as const;
    if (spec.type !== 'event') {
      functions[action.id] = (args) => device_widget_manager.block_call(type, spec.key, args);
      continue;
    }
    const [value, sub_type] = spec.params.map(({ key }) => key);
    registry.register_action_type(action);
    registry.register({
      ...action,
      respond: {
        to_action: action,
        type: ResponderType.Dynamic,
        async: true,
        entity_specific: true,
        filter_arg_names: { value, sub_type },
        trigger_function: is_reported,
      },
    });
  }
  return functions;
}
