/** What the editor and the cloud-variable service agree on. */

export type CVType = 'public' | 'private' | 'public_list';
/** The service's type codes. */
export const CV_TYPE_DICT = { private: 0, public: 1, public_list: 2 } as const satisfies Record<CVType, number>;

export const ConnectState = { FAIL: 0, SUCCESS: 1, FULL: 2 } as const;

export const CvErrorCode = {
  TYPE_LIMIT: '40103004',
  CAPACITY_LIMIT: '40103008',
  NO_PERMISSION: '40103010',
  SYNC_LIMIT: 'CV_6',
} as const;

/** How many of each type a work may have. */
export const CV_LIMITS: Record<CVType, number> = { public: 10, private: 4, public_list: 2 };
/** In characters. */
export const CV_MAX_LENGTH = 1024;
export const LIST_ITEM_MAX_LENGTH = 128;
/** Per list and message. */
export const MAX_NUM_LIST_ACTIONS_IN_QUEUE = 60;
/** The capacity that a list takes. A public variable takes 1, a private one 1 and 1 more per player. */
export const LIST_SIZE = 200;

/** NaN and the infinities travel as null. */
export type CloudValue = number | string;

export type ListAction = {
  action: 'append' | 'unshift' | 'insert' | 'delete' | 'replace';
  value?: CloudValue | null;
  /** Counts from 1. */
  nth?: number | 'last' | 'all';
};

/** Changes the list in place. Every player applies the same actions in the same order as the service. */
export function update_list_by_action(list: unknown[], { action, value, nth }: ListAction) {
  const item = value ?? Number.NaN;
  const index = typeof nth === 'number' ? nth - 1 : nth === 'last' ? Math.max(list.length - 1, 0) : undefined;
  if (action === 'append') list.push(item);
  else if (action === 'unshift') list.unshift(item);
  else if (action === 'delete' && nth === 'all') list.length = 0;
  else if (index === undefined) return;
  else if (action === 'delete') list.splice(index, 1);
  else if (action === 'replace') list.splice(index, 1, item);
  else if (action === 'insert' && nth !== 'last') list.splice(index, 0, item);
}
