/** What the editor and the collaboration service call things between them. */

export const CollRole = { Author: 1, Collaborator: 2 } as const;
export type CollRole = (typeof CollRole)[keyof typeof CollRole];

export type CollUser = { coll_user_id: number; nickname: string; avatar_url: string; role: CollRole };

/** What a co-editor can be on: the key of their `CollUserState` that names the element. */
export const CollElementType = {
  Entity: 'current_entity',
  Scene: 'current_scene',
  Style: 'editing_style',
  Audio: 'current_audio',
  Midi: 'current_midi',
  Video: 'current_video',
  Variable: 'current_variable',
  PropertiesPanel: 'current_properties_panel',
  StageActor: 'current_stage_actor',
  Workspace: 'current_workspace',
} as const;
export type CollElementType = (typeof CollElementType)[keyof typeof CollElementType];

/** Who may change the scripts of an entity now; others have to wait. */
export const LockState = { MySelf: 'my_self', OtherUser: 'other_user', NoUser: 'no_user' } as const;
export type LockState = (typeof LockState)[keyof typeof LockState];

/** Why the service took somebody out of a work. */
export const CollRemovalReason = { UserDel: 1, WorkDel: 2, InviteUrlExpire: 3 } as const;

/** Why a whole document is sent to the service. */
export const DocBusinessType = { RESTORE_HISTORY_VERSION: 1 } as const;

/** With more co-editors' operations than this held back during a run, the work is loaded anew. */
export const MAX_SERVER_OP_BUFFER = 100;
