import type { JSONOpList } from 'ot-json1';
import { z } from 'zod';
import { is_lasting, is_safe_op, LockType, presence_of } from '#coll';

export const lock_request = z.object({ type: z.literal(LockType.WorkSpace), id: z.string() });

/** By which an editor and its messages are known. */
export const message_id = z.string().max(64).optional();

export const operation_message = z.object({
  id: message_id,
  revision: z.int(),
  op: z.array(z.array(z.custom<JSONOpList>(is_safe_op))),
  /** The answer has room for the scripts of one workspace. */
  lock: z
    .array(lock_request.extend({ is_brief: z.boolean().optional() }))
    .max(1)
    .default([]),
});

export const upload_message = z.object({
  id: message_id,
  doc: z.looseObject({ version: z.number() }),
  force: z.int(),
  business_type: z.int().optional(),
});

const text = z.string().max(200);
const written = (value: z.ZodType) => z.strictObject({ r: z.unknown().optional(), i: value });
/** What may follow the user's id in a presence operation: the whole record, or one key of it. */
const presence_change = z.union([z.tuple([written(z.record(text, text))]), z.tuple([text, written(text)])]);
const view_change = z.tuple([z.enum(['current_drag', 'current_toolbox']), written(text)]);

/**
 * Of `extra`, users write their own presence record and the shared view, and only with texts. By its version and type an
 * editor knows whether it can open the document: they change with the whole document only.
 */
export function may_write(user_id: number, op: JSONOpList) {
  if (op[0] === 'version' || op[0] === 'type') return false;
  if (is_lasting(op)) return true;
  return presence_of(op) === String(user_id)
    ? presence_change.safeParse(op.slice(3)).success
    : view_change.safeParse(op.slice(1)).success;
}
