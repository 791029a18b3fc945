/** What changes of functions did to the arguments of their calls, so that the opposite gives back what was there. */
import type { BlockRecord } from '#plyk';
import type { ScriptEdit, Step } from './script_edit.ts';

type Change = { what: string; steps: Step[]; earlier: Change | undefined };

/** The last one, by id of the call. */
const changes = new Map<string, Change>();

export const forget_arguments = () => changes.clear();

/** Takes back the last change of a call if that was the opposite, as an undo wants it; else makes a new one. */
export const take_back_or =
  (what: string, opposite: string, change: (edit: ScriptEdit, call: BlockRecord) => void) =>
  (edit: ScriptEdit, call: BlockRecord) => {
    const last = changes.get(call.id);
    if (last?.what === opposite && edit.take_back(last.steps)) {
      if (last.earlier) changes.set(call.id, last.earlier);
      else changes.delete(call.id);
      return;
    }
    const first = edit.steps.length;
    change(edit, call);
    const steps = edit.steps.slice(first);
    if (steps.length > 0) changes.set(call.id, { what, steps, earlier: last });
  };
