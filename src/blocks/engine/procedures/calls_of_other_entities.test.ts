// @vitest-environment page
import { expect, test } from 'vitest';
import { open_document } from '#document/open_document.ts';
import { MASCOT, open_project } from '#document/testing/open_project.ts';
import { Plyk } from '#plyk';
import { update_param_in_all_workspaces } from './calls_of_other_entities.ts';

// The call outlives its function, so its argument `height` with the value 5 is known only from the
// call itself. Taking the new parameters away has to bring both back.
test('undone parameters of a new function leave the calls of a deleted one with its name as they were', () => {
  const argument = '<procedures_2_parameter_shadow name="height" value="0"/>';
  const five = '<shadow type="math_number"><field name="NUM">5</field></shadow>';
  const call = `<block type="procedures_2_callnoreturn"><mutation name="jump">${argument}</mutation>
    <field name="NAME">jump</field><value name="ARG0">${five}</value></block>`;
  const block_data_json = Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(`<xml>${call}</xml>`));
  // Opened once to have a project to copy, and again with the call in the actor's scripts.
  const tpx = structuredClone(open_project());
  Object.assign(tpx.theatre.actors[MASCOT] ?? {}, { block_data_json });
  open_project(tpx);
  // A function, so that each check reads the document as it is by then.
  const scripts = () => open_document().theatre.actors[MASCOT]?.block_data_json;

  const speed = { param_name: 'speed', index: 0 };
  const power = { param_name: 'power', index: 1 };
  update_param_in_all_workspaces('increase', 'jump', speed);
  update_param_in_all_workspaces('increase', 'jump', power);
  // The call and one argument for each new parameter: the old one is not kept as a third.
  expect(Object.values(scripts()?.blocks ?? {})).toHaveLength(3);
  // Taken away in the reverse order, as undo would do it.
  update_param_in_all_workspaces('decrease', 'jump', power);
  update_param_in_all_workspaces('decrease', 'jump', speed);
  expect(scripts()).toEqual(block_data_json);
});
