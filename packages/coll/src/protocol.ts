import type { Doc, JSONOp, JSONOpList } from 'ot-json1';

export const SOCKET_PATH = '/collaborate';

/** The format of the project documents that this editor writes. */
export const PROJECT_VERSION = 25;

export const CollRole = { Author: 1, Collaborator: 2 } as const;
export type CollRole = (typeof CollRole)[keyof typeof CollRole];

export type CollUser = { coll_user_id: number; nickname: string; avatar_url: string; role: CollRole };
export type OnlineUser = { id: string | number; nickname: string; avatar_url?: string };

/** Why the service took somebody out of a work. */
export const CollRemovalReason = { UserDel: 1, WorkDel: 2, InviteUrlExpire: 3 } as const;
export type CollRemovalReason = (typeof CollRemovalReason)[keyof typeof CollRemovalReason];

/** Why a whole document is sent to the service. */
export const DocBusinessType = { RESTORE_HISTORY_VERSION: 1 } as const;

/** Whether an uploaded document may replace one that the service has. */
export const Force = { Yes: 1, No: 2 } as const;

export const AckCode = {
  Failed: 0,
  Ok: 1,
  /** Of an upload: the service has a document already. */
  Reload: 3,
  /** Of operations: nothing was changed, and no more are taken before the next join. */
  NotApplied: 10000000,
  /** Of operations: those on the locked workspace were dropped, and its scripts come with the answer. */
  WorkspaceReplaced: 10000010,
  /** Of a join: the work has no shared document yet. */
  NoDocument: 20000002,
} as const;

/** How the service refuses an invite code. */
export const InviteError = { Invalid: '10000008', Full: '10000009', SignedOut: '80000001' } as const;

export const LockType = { WorkSpace: 'ws' } as const;
export type LockRequest = { type: string; id: string };
/** By whom and how scripts are changed. */
export type EditLock = LockRequest & {
  /** For what was edited offline: somebody else may hold the lock, and keeps it. */
  is_brief?: boolean;
};
/** Every list of these that the service sends is complete. */
export type LockEntry = LockRequest & { user_id: number | string };

export type OperationAck = {
  code: number;
  /** How many operations were stored. */
  length: number;
  current_data?: { type: string; data: { ws_data?: Doc } };
  lock?: LockEntry[];
};
/** An operation that changes nothing may be null. It counts in the revision, too. */
export type OperationRelay = { op: JSONOp[][]; user_id: number | string; lock?: LockEntry[] };

/** What became of a message, for an editor that was cut off before it heard. */
export type StoredAnswer = { id: string; code: number };

export type JoinAck = {
  code: number;
  data?: {
    revision: number;
    doc?: object;
    /** Changes when the author puts an older version in the place of the document. */
    restored_at?: number;
    /** To the last message of this editor that was stored; null for none. Not every server tells. */
    last_answer?: StoredAnswer | null;
    /** When the user has gone on in this editor. Not every server tells. */
    since?: number;
  };
  extra?: { lock: LockEntry[] };
};

/** In the query of the connection. */
export type ConnectionQuery = {
  work_id: string;
  /** Each open editor has its own, which it keeps when it connects again. */
  editor_id: string;
  /** From the answer to the first join. Of two editors of one user, the later one keeps the work. */
  since?: number;
};

export type ClientEvents = {
  join(work_id: number): void;
  set_doc(upload: { id?: string; doc: object; force: number; business_type?: number }): void;
  operation(message: { id?: string; revision: number; op: JSONOpList[][]; lock: EditLock[] }): void;
  unlock(lock: LockRequest): void;
  get_online_user_list(): void;
};

export type ServerEvents = {
  join_ack(answer: JoinAck): void;
  set_doc_ack(answer: { code: number; business_type?: number }): void;
  set_doc_relay(upload: { revision: number; doc: object; business_type?: number }): void;
  operation_ack(answer: OperationAck): void;
  operation_relay(relay: OperationRelay): void;
  unlock_ack(answer: { code: number; lock?: LockEntry[] }): void;
  svr_unlock(notice: { lock?: LockEntry[] }): void;
  get_online_user_list_ack(users: OnlineUser[]): void;
  svr_user_status_change(users: OnlineUser[]): void;
  svr_coll_user_change(members: CollUser[]): void;
  svr_repeat_connect(): void;
  svr_save_work(): void;
  svr_coll_user_eliminated(notice: { eliminated_code: CollRemovalReason }): void;
};
