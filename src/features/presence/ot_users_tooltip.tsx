import { useLayoutEffect, useRef } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { useText } from '#ui_kit/use_text.ts';
import { AvatarRow, me_first, useNickname } from './user_avatar.tsx';

/** Names those who are on the element under the pointer. */
export function OtUsersTooltip() {
  const { is_show, x, y, user_list, bounds } = useAppSelector((state) => state.ot_user_tooltip_state);
  const me = useAppSelector((state) => state.userinfo_state.user_id);
  const nickname = useNickname(user_list[0]);
  const text = useText();
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!box.current) return;
    const { left, top, right, bottom } = bounds ?? { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
    const { offsetWidth, offsetHeight, style } = box.current;
    style.left = `${Math.max(left, Math.min(x, right - offsetWidth))}px`;
    style.top = `${Math.max(top, Math.min(y, bottom - offsetHeight))}px`;
  });
  if (!is_show || user_list.every((id) => id === me)) return null;
  return (
    <div ref={box} className="ot-users-tooltip" role="tooltip">
      <AvatarRow user_ids={me_first(user_list, me)} />
      {user_list.length > 1 ? user_list.length + text('coll/users_tip_message') : nickname}
    </div>
  );
}
