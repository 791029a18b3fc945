import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

/** The signed-in user. Texts are empty while nobody is signed in. */
type UserInfoState = {
  nickname: string;
  /** Also the key of the user's entry in `extra.user_state` of a co-edited document. */
  user_id: string;
  avatar: string;
  is_login: boolean;
  auth_type?: number;
  /** The community agreement is signed; absent until the user's details have been read. */
  has_signed?: boolean;
  has_seen_primary_course?: boolean;
};

/** VELMORA also stands for an account that was made through WeChat or QQ. */
export const LoginType = { VELMORA: 1, WECHAT: 7 } as const;

/** Names every field, so that it also empties the slice. */
export const SIGNED_OUT: UserInfoState = {
  nickname: '',
  user_id: '',
  avatar: '',
  is_login: false,
  auth_type: undefined,
  has_signed: undefined,
  has_seen_primary_course: undefined,
};

export const action_set_user_info_state = create_action<Partial<UserInfoState>>('userinfo/set_user_info_state');

export const userinfo_state = create_reducer(SIGNED_OUT, (on) => {
  on(action_set_user_info_state, assign_state);
});
