/*
 * Shows the account's cloud storage as a bar divided by kind of data, with a legend, a pointer tip
 * and a line on how much is left. The figures come from the manager's state in the store; a
 * refresh dispatches a correction of them. When little is left, the user can ask for more
 * capacity, which calls the service, reports through toasts and writes the new total back to the
 * same state.
 */
import { type PointerEvent, useRef, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { hide_toast, remove_toast, show_toast, update_toast } from '#app/store/toast_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { CvErrorCode, LIST_SIZE } from '#cloud_data';
import { Tip } from '#ui_kit/tips/tip.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { error_code_of } from '../cloud_variable_api.ts';
import { action_set_summary_info, type CloudManagerState, summary_info_correction } from './cloud_manager_state.ts';
import { expand_capacity } from './cloud_storage_dashboard_api.ts';

/** From this capacity on no expansion is offered. */
const EXPANDABLE_BELOW = 10_000;
/**
 * More than this many free units counts as plenty, and then neither the hint nor the expansion is
 * offered.
 */
const PLENTY = 1000;

/**
 * A public variable takes one unit and a public list LIST_SIZE units; what remains of the used
 * space is put down to private variables. With 500 used, 20 public variables and lists taking 200,
 * that is 280. Here count names the state field with the number of items, while size is the space
 * they take.
 */
function segments_of(state: CloudManagerState) {
  const { public_var_total_num, public_list_total_num, server_space } = state;
  const lists = LIST_SIZE * public_list_total_num;
  // The figures may not agree with each other, and a negative size would make no sense as a width.
  const players = Math.max(0, server_space - public_var_total_num - lists);
  return [
    { kind: 'n_public_variables', count: 'public_var_total_num', size: public_var_total_num },
    { kind: 'n_private_variables', count: 'private_var_total_num', size: players },
    { kind: 'n_public_lists', count: 'public_list_total_num', size: lists },
  ] as const;
}

async function expand() {
  // One fixed id lets the loading toast turn into the result instead of a second toast appearing.
  const id = 'expand_cv_server';
  const { dispatch } = app_store;
  // Clears a toast left from an earlier attempt, so the new one starts afresh.
  dispatch(remove_toast(id));
  dispatch(show_toast({ id, type: 'loading', content: 'cloud_manager/expanding_capacity', timeout: false }));
  try {
    const { total_capacity } = await expand_capacity();
    // Long enough to read the first notice.
    await sleep(2000);
    dispatch(update_toast({ id, type: 'success', content: 'cloud_manager/expand_success', timeout: 2000 }));
    // Sets the total alone; the bar and the level follow from the store.
    dispatch(action_set_summary_info({ total_capacity }));
  } catch (error) {
    // Covers every failure but the account's limit, including a request that got no answer and so
    // has no error code.
    if (error_code_of(error) !== CvErrorCode.CAPACITY_LIMIT)
      return void dispatch(update_toast({ id, type: 'error', content: 'bad_network_notice', timeout: 2000 }));
    // Reaching the limit is shown as a notice of its own, so the loading toast, which has no
    // timeout, must be hidden first.
    dispatch(hide_toast(id));
    dispatch(show_toast({ content: 'cloud_variable/expand_exceed_limit', type: 'notice' }));
  }
}

/** How much of the account's capacity is used, and by what. */
export function CapacitySection() {
  const state = useAppSelector((state) => state.cloud_manager_state);
  const { server_space, total_capacity } = state;
  const text = useText();
  const [tip, set_tip] = useState<{ x: number; y: number; kind: string }>();
  // Holds the running expansion. It is a ref because no drawing depends on it, and it keeps its
  // value between renders.
  const expanding = useRef<Promise<void>>(undefined);
  const segments = segments_of(state);
  // The tip remembers just the kind, so its numbers stay current if the state changes while it is
  // open.
  const pointed = segments.find(({ kind }) => kind === tip?.kind);
  const remaining = total_capacity - server_space;
  // 1001 units left give 'high', 1000 down to 1 give 'medium', and 0 or less gives 'low'.
  const level = remaining > PLENTY ? 'high' : remaining > 0 ? 'medium' : 'low';

  // The tip follows the pointer sideways but keeps a fixed height, 8 pixels below the segment.
  const point_at = (kind: string) => (event: PointerEvent) =>
    set_tip({ kind, x: event.clientX, y: event.currentTarget.getBoundingClientRect().bottom + 8 });
  function expand_once() {
    // A click during a running expansion does nothing, as the promise is already there. It is
    // cleared after success and failure alike, so the user can try again.
    expanding.current ??= expand().finally(() => {
      expanding.current = undefined;
    });
  }

  // A segment's width is its share of the total: 2500 of 10000 gives 25%. With a total of 0 no
  // segment is drawn, which avoids a division by zero, and the line on free space is hidden but
  // keeps its room.
  return (
    <section className="cloud-capacity">
      <header>
        <h3>
          {text('cloud_manager/server_capacity')}: {server_space}/{total_capacity}
        </h3>
        <button
          type="button"
          className="cloud-link"
          data-report-click="云服务-刷新"
          onClick={() => app_store.dispatch(summary_info_correction())}
        >
          {text('cloud_manager/refresh')}
        </button>
      </header>
      <div className="capacity-bar">
        {segments.map(
          ({ kind, size }) =>
            size > 0 &&
            total_capacity > 0 && (
              <div
                key={kind}
                className={kind}
                style={{ width: `${(100 * size) / total_capacity}%` }}
                onPointerMove={point_at(kind)}
                onPointerLeave={() => set_tip(undefined)}
              />
            ),
        )}
      </div>
      {tip && pointed && (
        <Tip x={tip.x} y={tip.y} centred>
          {text(`cloud_manager/${pointed.count}`)}: {state[pointed.count]}
          <br />
          {text('cloud_manager/size')}: {pointed.size}
        </Tip>
      )}
      <ul className="capacity-legend">
        {segments.map(({ kind }) => (
          <li key={kind} className={kind}>
            {text(`cloud_manager/${kind}`)}
          </li>
        ))}
      </ul>
      <p className={`capacity-${level}`} style={{ visibility: total_capacity ? undefined : 'hidden' }}>
        <span>{text(`cloud_manager/capacity/${level}`)}</span>
        {level !== 'high' && <span>{text('cloud_manager/free')}</span>}
        {level !== 'high' && total_capacity < EXPANDABLE_BELOW && (
          <>
            <span>{text('cloud_manager/capacity/or_click_here')}</span>
            <button type="button" className="cloud-link" data-report-click="云服务-申请扩容" onClick={expand_once}>
              {text('cloud_manager/capacity/expand_capacity')}
            </button>
          </>
        )}
      </p>
    </section>
  );
}
