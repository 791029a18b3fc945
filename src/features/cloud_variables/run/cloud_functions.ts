import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { is_finite } from '#app/utils/numbers.ts';
import { type CloudValue, CV_MAX_LENGTH, LIST_ITEM_MAX_LENGTH, type ListAction } from '#cloud_data';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { RunType } from '#runtime/control/run_state.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { type BlockArguments, exact_arithmetic } from '#vorn';
import { hide_ranking, is_ranking_show, show_ranking } from '../ranking/ranking.ts';
import { change_cloud_list, cloud_session, set_cloud_value } from './cloud_session.ts';
import type { PublicUpdate } from './write_queues.ts';

const record_of = (id: unknown) => cloud_variable_records()[String(id)];
const user = () => app_store.get_state().userinfo_state;

/** The cloud keeps only numbers, and texts up to a length. */
function clip_cloud_value(value: unknown, max_length = CV_MAX_LENGTH): CloudValue | undefined {
  if (typeof value === 'number') return value;
  if (typeof value === 'string') return value.slice(0, max_length);
  console.warn('Cloud variable - Only number and string are valid');
  return undefined;
}

/** A stack that runs by itself changes no cloud data, and says so. */
const unless_debugging = (change: (args: BlockArguments) => void) => (args: BlockArguments) => {
  if (app_store.get_state().run_state.run_state !== RunType.blocks) change(args);
  else app_store.dispatch(show_toast({ content: 'cloud_variable/no_update' }));
};

/** Counts from 1; nothing for what names no item. */
const position_of = (index: unknown) =>
  typeof index === 'number' && index > 0
    ? Math.max(1, Math.floor(Math.min(index, Number.MAX_SAFE_INTEGER)))
    : undefined;

/** Numbers change by an increment, so that no player's change is lost; anything else is replaced. */
function changed_by(current: unknown, amount: unknown, is_decrease: boolean) {
  const [from, by] = is_decrease ? [Number(current), -Number(amount)] : [current, amount];
  if (typeof from !== 'number' || typeof by !== 'number') return { value: `${from}${by}`.slice(0, CV_MAX_LENGTH) };
  const value = Number(exact_arithmetic(from, by, 'ADD'));
  return { value, increment: is_finite(from) && is_finite(by) ? by : undefined };
}

function show_or_hide({ FUNC, VAR }: BlockArguments) {
  if (record_of(VAR)) get_stage_facade().set_variable_visibility(String(VAR), FUNC === 'show');
}

function username() {
  if (user().user_id) return user().nickname;
  const key = navigator.userAgent.includes('MicroMessenger') ? 'wechat_not_logged_in_user' : 'not_logged_in_user';
  return get_domain_messages(MessageDomain.CloudVariables).messages[key] ?? key;
}

function user_id() {
  const number = Number.parseInt(user().user_id || '0', 10);
  return Number.isNaN(number) ? user().user_id : number;
}

export function create_cloud_domain_functions({ vorn }: Pick<FunctionParts, 'vorn'>): FunctionTable {
  const manager = vorn.get_runtime_manager();
  const value_of = (id: unknown) => manager.get_variable(String(id));
  const list_of = (id: unknown) => manager.lists_get(String(id)) ?? [];

  function store(id: unknown, value: CloudValue, increment?: number) {
    const record = record_of(id);
    if (!record || record.type === 'public_list') return;
    set_cloud_value(vorn, record.id, value);
    const queues = cloud_session.socket?.queues;
    const update: PublicUpdate =
      increment === undefined ? { action: 'set', value } : { action: 'inc', value: increment };
    if (record.type === 'public') queues?.queue_public_update(String(record.cvid), update);
    else queues?.queue_private_update(String(record.cvid), value);
  }

  /** A joined list changes only when the service sends the action back, so that all players see one order. */
  function change_list(action: ListAction['action'], { VAR, VALUE, INDEX, TYPE }: BlockArguments) {
    const record = record_of(VAR);
    const position = position_of(INDEX);
    if (!record || (INDEX !== undefined && position === undefined)) return;
    const value = action === 'delete' ? undefined : clip_cloud_value(VALUE, LIST_ITEM_MAX_LENGTH);
    const change: ListAction = { action, value, nth: TYPE === 'last' || TYPE === 'all' ? TYPE : position };
    if (cloud_session.socket) cloud_session.socket.queues.queue_list_action(String(record.cvid), record.id, change);
    else change_cloud_list(vorn, record.id, [change]);
  }

  return {
    cloud_variables_get: ({ VAR }) => value_of(VAR) ?? 0,
    cloud_variables_set: unless_debugging(({ VAR, VALUE }) => {
      const value = clip_cloud_value(VALUE);
      if (value !== undefined) store(VAR, value);
    }),
    change_cloud_variable: unless_debugging(({ valname, method, n }) => {
      const { value, increment } = changed_by(value_of(valname), n, method === 'decrease');
      store(valname, value, increment);
    }),
    show_hide_cloud_variable: show_or_hide,
    show_ranking({ VAR }) {
      const record = record_of(VAR);
      if (record && show_ranking(value_of(VAR))) cloud_session.socket?.emit_ranking(record.cvid);
    },
    hide_ranking,
    is_ranking_show_hide: ({ VAL }) => (VAL === 'show') === is_ranking_show(),
    username_get: username,
    user_id_get: user_id,
    connected_users_get: () => cloud_session.socket?.online_users ?? 1,

    cloud_lists_get: ({ VAR }) => list_of(VAR),
    cloud_lists_append: unless_debugging((args) => change_list(args.POS === 'last' ? 'append' : 'unshift', args)),
    cloud_lists_insert_value: unless_debugging((args) => change_list('insert', args)),
    cloud_lists_delete: unless_debugging((args) => change_list('delete', args)),
    cloud_lists_replace: unless_debugging((args) => change_list('replace', args)),
    cloud_lists_get_value: ({ VAR, TYPE, INDEX }) =>
      (TYPE === 'last' ? list_of(VAR).at(-1) : list_of(VAR)[(position_of(INDEX) ?? 0) - 1]) ?? '',
    cloud_lists_length: ({ VAR }) => list_of(VAR).length,
    cloud_lists_is_exist: ({ VAR, VALUE }) => list_of(VAR).indexOf(VALUE) >= 0,
    cloud_lists_index_of: ({ VAR, VALUE }) => list_of(VAR).indexOf(VALUE) + 1,
    show_hide_cloud_list: show_or_hide,
  };
}
