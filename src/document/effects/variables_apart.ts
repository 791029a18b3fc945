import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { make_variable_name_unique } from '../naming/variable_name_rules.ts';
import { open_document } from '../open_document.ts';
import { VariableEditType, type VariableRecord } from '../project_document.ts';

const added_here = new Set<string>();
const named_here = new Set<string>();

export const note_own_name = ({ id }: VariableRecord) => void named_here.add(id);

export function note_own_variable(variable: VariableRecord) {
  added_here.add(variable.id);
  note_own_name(variable);
}

const have_common_user = (a: VariableRecord, b: VariableRecord) =>
  a.is_global || b.is_global || a.current_entity === b.current_entity;

const lie_alike = ({ position: a }: VariableRecord, { position: b }: VariableRecord) => a?.x === b?.x && a?.y === b?.y;

/**
 * Two people can give variables one name at the same moment, or add them at one place. The one with the higher id gives way,
 * in the editor that has named or added it: so only one does. New ones must not overlap; the hand may put one over another
 * later.
 */
export function keep_variables_apart(theirs: VariableRecord, is_new = false) {
  const hides = is_new ? editor_parts.stage.do_monitors_overlap : lie_alike;
  const variables = Object.values(open_document().variables);
  for (const own of variables) {
    if (own.id <= theirs.id || !named_here.has(own.id)) continue;
    const edit = { variable_id: own.id };
    if (own.name === theirs.name && have_common_user(own, theirs)) {
      const names = variables.map(({ name }) => name);
      const name = make_variable_name_unique(own.name, names);
      project_doc_ops.variable.set_variable({ ...edit, edit_type: VariableEditType.NAME, name });
    }
    if (!added_here.has(own.id) || !hides(own, theirs)) continue;
    const position = editor_parts.stage.get_next_cv_position(own.type === 'list');
    project_doc_ops.variable.set_variable({ ...edit, edit_type: VariableEditType.POSITION, position });
  }
}

/** For a shared document that was opened anew: what co-editors have added came with it, not one by one. */
export function keep_own_variables_apart() {
  for (const variable of Object.values(open_document().variables))
    if (!added_here.has(variable.id)) keep_variables_apart(variable);
}
