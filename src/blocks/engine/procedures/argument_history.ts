/** What steps of the scripts shown did to the arguments of calls elsewhere, so that undo gives back what was there. */
import { type BlockRecord, Plyk, type UndoStep } from '#plyk';
import type { ScriptEdit, Step } from './script_edit.ts';

export type CallChange = (edit: ScriptEdit, call: BlockRecord) => void;

/** As each step was last done, undone or done again, by id of the call. */
const changes = new WeakMap<UndoStep, Map<string, Step[]>>();

/** Undo and redo take back what their step did to a call before, unless that has changed since. */
export const take_back_or =
  (change: CallChange): CallChange =>
  (edit, call) => {
    const { undoing } = Plyk.events;
    const step = undoing ?? Plyk.mainWorkspace?.get_undo_stack().at(-1);
    const done = (step && changes.get(step)) ?? new Map<string, Step[]>();
    if (step) changes.set(step, done);
    const last = undoing && done.get(call.id);
    const first = edit.steps.length;
    if (!last || !edit.take_back(last)) change(edit, call);
    done.set(call.id, edit.steps.slice(first));
  };
