import type { MouseEvent } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { CollRole, type CollUser } from '#coll';
import { UserAvatar } from '#features/presence/user_avatar.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { below } from '#ui_kit/menus/menu_place.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { exit_coll_work, remove_coll_member } from '../coll_work.ts';
import { answer, confirm } from '../session/coll_dialogs.ts';

const ask_before_leaving = (work_id: string) =>
  confirm({
    title: 'coll/exit_confirm',
    tip: 'coll/exit_tips',
    disable_close_btn: true,
    btn_left: { ...answer('tpx_dialog/cancel'), is_cancel: true },
    btn_right: answer('tpx_dialog/confirm', () => exit_coll_work(work_id)),
  });

export function MemberList({ work_id }: { work_id: string }) {
  const coll_users = useAppSelector((state) => state.project_state.coll_users);
  return (
    <ul className="coll-members">
      {coll_users.map((member) => (
        <li key={member.coll_user_id} className="coll-line">
          <UserAvatar user_id={String(member.coll_user_id)} />
          <span className="coll-member-name">
            {member.nickname}
            <small>ID:{member.coll_user_id}</small>
          </span>
          <MemberRole work_id={work_id} member={member} />
        </li>
      ))}
    </ul>
  );
}

function MemberRole({ work_id, member: { coll_user_id, role } }: { work_id: string; member: CollUser }) {
  const is_seen_by_author = useAppSelector((state) => state.project_state.role === CollRole.Author);
  const is_me = useAppSelector((state) => state.userinfo_state.user_id === String(coll_user_id));
  const text = useText();
  if (role === CollRole.Author)
    return (
      <small className="coll-creator">
        <Icon id="#iconicn_team" size={14} />
        {text('coll/project_creator')}
      </small>
    );
  if (is_me)
    return (
      <LegacyButton classnames="coll-link" height={28} on_click={() => ask_before_leaving(work_id)}>
        {text('coll/exit')}
      </LegacyButton>
    );
  if (!is_seen_by_author) return <small>{text('coll/editable')}</small>;
  function open_menu({ currentTarget }: MouseEvent) {
    const on_click = () => remove_coll_member(work_id, coll_user_id);
    const menu_items = [
      { text: 'coll/editable', checked: true },
      { text: 'coll/auth_delete', data_report: '协作-删除权限', on_click },
    ];
    const place = below(currentTarget);
    app_store.dispatch(show_context_menu({ ...place, menu_items, check_type: 'tick', enable_mouse_event: true }));
  }
  return (
    <LegacyButton classnames="coll-link" height={28} aria-haspopup="menu" on_click={open_menu}>
      {text('coll/editable')}
      <Icon id="#iconicon_down1" size={12} margin="0 0 0 4px" />
    </LegacyButton>
  );
}
