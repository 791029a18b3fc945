/*
 * Shows the avatars of those who are online in the header, with the user's own put first, and
 * gathers the ones that do not fit in a menu behind a count.
 */
import './coll_panel.css';
import { useAppSelector } from '#app/store/app_store.ts';
import { me_first, UserAvatar } from '#features/presence/user_avatar.tsx';
import { IntlMenu, LegacyButton } from '#ui_kit/ui_kit_index.ts';

const PLACES = 6;

/** Who has the work open. Those for whom the header has no place are in a menu. */
export function CollOnlineUsers() {
  const online_users = useAppSelector((state) => state.project_state.online_users);
  const me = useAppSelector((state) => state.userinfo_state.user_id);
  // Keyed by id, so a user who is listed twice gets one avatar, under the later nickname.
  const names = new Map(online_users.map(({ id, nickname }) => [String(id), nickname]));
  const ids = me_first([...names.keys()], me);
  // The splice also shortens ids, and the count takes the last place. Six users all fit; of eight,
  // five stay in ids and the button shows 3.
  const rest = ids.length > PLACES ? ids.splice(PLACES - 1) : [];
  const entry = (id: string) => ({
    disable_hover: true,
    text: (
      <span className="online-user-entry">
        <UserAvatar user_id={id} />
        {names.get(id)}
      </span>
    ),
  });
  return (
    <div id="coll_online_users">
      {ids.map((id) => (
        <LegacyButton key={id} width={28} height={52} tooltip={names.get(id)} tooltip_no_intl>
          <UserAvatar user_id={id} />
        </LegacyButton>
      ))}
      {rest.length > 0 && (
        <div className="header-menu">
          <LegacyButton width={28} height={52} aria-haspopup="menu">
            <span className="user-avatar of-me">{rest.length}</span>
          </LegacyButton>
          <IntlMenu items={rest.map(entry)} />
        </div>
      )}
    </div>
  );
}
