import './presence.css';
import { type RootState, useAppSelector } from '#app/store/app_store.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Dark enough for white letters; neighbours in the list differ most. */
const HUES = [215, 340, 150, 28, 275, 190, 0, 100, 310, 245];

function find_user({ project_state }: RootState, user_id: string) {
  const member = project_state.coll_users.find(({ coll_user_id }) => String(coll_user_id) === user_id);
  return member ?? project_state.online_users.find(({ id }) => String(id) === user_id);
}

export const useNickname = (user_id = '') => useAppSelector((state) => find_user(state, user_id)?.nickname ?? user_id);

/** A co-editor's image, else the first letter of their name; this user is "Me". */
export function UserAvatar({ user_id }: { user_id: string }) {
  const is_me = useAppSelector((state) => state.userinfo_state.user_id === user_id);
  const url = useAppSelector((state) => find_user(state, user_id)?.avatar_url);
  const nickname = useNickname(user_id);
  const text = useText();
  if (url && !is_me) return <img className="user-avatar" src={url} alt={nickname} />;
  const background = is_me ? undefined : `hsl(${HUES[Number(user_id) % HUES.length]} 62% 44%)`;
  return (
    <span
      className={is_me ? 'user-avatar of-me' : 'user-avatar'}
      style={{ background }}
      role="img"
      aria-label={nickname}
    >
      {is_me ? text('coll/me') : [...nickname][0]?.toUpperCase()}
    </span>
  );
}

export const AvatarRow = ({ user_ids }: { user_ids: string[] }) => (
  <span className="avatar-row">
    {user_ids.map((id) => (
      <UserAvatar key={id} user_id={id} />
    ))}
  </span>
);

export const me_first = (user_ids: string[], me: string) => user_ids.toSorted((a, b) => +(b === me) - +(a === me));
