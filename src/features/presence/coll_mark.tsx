import './presence.css';
import { useEffect, useRef } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { get_conflict_state, is_element_used_by_others, users_on } from './coll_conflict_map.ts';
import { hide_ot_users_tooltip, update_ot_users_tooltip } from './ot_user_tooltip_state.ts';

type CollElement = { type: CollElementType; id: string };

/** Ms that the pointer rests on an element before it is told who is there. */
const REST = 300;

/**
 * Makes the positioned element around it one that co-editors can be on: a press puts this user there, a resting
 * pointer tells who is, and a roadblock lies over it while only others are.
 */
export function CollMark(element: CollElement) {
  const is_connected = useAppSelector((state) => state.project_state.is_coll_work_connected);
  return is_connected && <ConnectedMark {...element} />;
}

function ConnectedMark({ type, id }: CollElement) {
  const has_only_others = useAppSelector((state) => get_conflict_state(id, type, state) === 'others');
  const mark = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    const container = mark.current?.parentElement;
    return container ? follow_pointer(container, { type, id }) : undefined;
  }, [type, id]);
  return (
    <span ref={mark} style={{ display: 'contents' }}>
      {has_only_others && <CollRoadblock />}
    </span>
  );
}

export const CollRoadblock = () => (
  <span className="coll-roadblock">
    <Icon id="#iconteam-icon-roadblock1" size={34} />
  </span>
);

function follow_pointer(container: HTMLElement, { type, id }: CollElement) {
  const listening = new AbortController();
  const { signal } = listening;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const show = () => {
    if (!is_element_used_by_others(id, type)) return;
    const { left, bottom } = container.getBoundingClientRect();
    app_store.dispatch(update_ot_users_tooltip({ x: left, y: bottom + 4, user_list: users_on(id, type) }));
  };
  const rest = () => {
    clearTimeout(timer);
    timer = setTimeout(show, REST);
  };
  const leave = () => {
    if (timer === undefined) return;
    clearTimeout(timer);
    timer = undefined;
    app_store.dispatch(hide_ot_users_tooltip());
  };
  const pick = () => project_doc_ops.user.set_user_state(type, id);
  // A scene whose tools or menu are used is not shown for that: whoever shows it says so.
  if (type !== CollElementType.Scene) container.addEventListener('mousedown', pick, { capture: true, signal });
  container.addEventListener('mousemove', rest, { signal });
  container.addEventListener('mouseleave', leave, { signal });
  return () => {
    listening.abort();
    leave();
  };
}
