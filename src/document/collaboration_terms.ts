/** What the editor and the collaboration service call things between them. */

export const CollRole = { Author: 1, Collaborator: 2 } as const;
export type CollRole = (typeof CollRole)[keyof typeof CollRole];

export type CollUser = { coll_user_id: number; nickname: string; avatar_url: string; role: CollRole };

/** Why the service took somebody out of a work. */
export const CollRemovalReason = { UserDel: 1, WorkDel: 2, InviteUrlExpire: 3 } as const;

/** Why a whole document is sent to the service. */
export const DocBusinessType = { RESTORE_HISTORY_VERSION: 1 } as const;

/** With more co-editors' operations than this held back during a run, the work is loaded anew. */
export const MAX_SERVER_OP_BUFFER = 100;
