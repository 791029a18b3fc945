import { expect, test } from 'vitest';
import { escape_xml } from '#app/utils/texts.ts';
import type { ProjectDocument, StyleRecord, VariableRecord } from '#document/project_document.ts';
import { note_out as note, program_project } from '#runtime/testing/program_project.ts';
import { block, call, define, param, type TestBlock, text } from '#vorn/testing';
import { at_rest } from '../support/browser.ts';
import { save_to_local } from '../support/editor.ts';
import { endless_drawing } from '../support/endless_drawing.ts';
import { open_project, press_start, read_out } from '../support/program.ts';

/** Runs code, and asks a stranger's server, wherever it is taken for markup, a style or a program. */
const evil = (name: string) =>
  `${name}'"></text></style></script><img src="https://stranger.example/${name}" onerror="window.was_here='${name}'">\${window.was_here='${name}'}&`;

/** Every JavaScript object knows the second one. */
const names = [evil('name'), 'constructor'];

const image = `data:image/svg+xml;base64,${btoa(
  `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90" onload="parent.was_here='svg'">
  <script>parent.was_here='svg'</script><image href="https://stranger.example/svg" width="9" height="9"/>
  <rect width="90" height="90"/></svg>`,
)}`;

/** The id of a shadow ends its element. */
const mutation = '<mutation time="&quot;/&gt;&lt;x" need_text="true"/>';

function hostile_project(): string {
  const scripts = (name: string): TestBlock[][] => [
    [
      block('start_on_click'),
      block('self_dialog', { text: text(evil('say')) }),
      call(name, text(evil('noted'))),
      block('self_broadcast', { message: block('broadcast_input', { MESSAGE: name }) }),
    ],
    [define(name, [evil('param')], note(param(evil('param'))))],
    [block('self_listen', { message: block('broadcast_input', { MESSAGE: name }) }), note(text(name))],
    [block('set_entity_show_hide', { sprite: name, type: 'grad_show' }, `${evil('block')} in ${name}`)],
    [block(evil('type'), { [evil('field')]: evil('value'), [evil('input')]: 1 }, `unknown in ${name}`)],
  ];
  const actors = Object.fromEntries(names.map((name) => [name, scripts(name)]));
  const project: ProjectDocument = JSON.parse(program_project({ [evil('scene')]: actors }));
  const { theatre, variables, variable_order } = project;
  for (const { block_data_json } of Object.values(theatre.actors)) {
    for (const record of Object.values(block_data_json.blocks)) {
      if (record.type === 'start_on_click') record.comment = evil('comment');
      if (record.type === 'set_entity_show_hide') record.mutation = mutation;
    }
  }
  const { blue } = theatre.styles;
  delete theatre.styles.blue;
  for (const [name, actor] of Object.entries(theatre.actors)) {
    const urls = { [`own ${name}`]: image, [`endless ${name}`]: `data:image/svg+xml;base64,${btoa(endless_drawing)}` };
    actor.styles = Object.keys(urls);
    for (const [id, url] of Object.entries(urls))
      theatre.styles[id] = { ...blue, id, name: evil('style'), url } as StyleRecord;
  }
  for (const id of names) {
    const look = { theme: id, position: { x: 50, y: 100 } };
    variables[id] = { ...variables.out, ...look, id, name: id, value: [evil('value')] } as VariableRecord;
    variable_order.push(id);
  }
  return JSON.stringify({ ...project, project_name: evil('project') });
}

test("a stranger's texts, names, ids and images stay data: shown, run and saved as they came", async () => {
  const file = hostile_project();
  await using opened = await open_project(file);
  const { page, problems } = opened;
  for (const category of ['Events', 'Motion', 'Looks', 'Variable', 'List', 'Function']) {
    await page.getByText(category, { exact: true }).click();
    await at_rest(page);
  }
  await press_start(page);
  const notes = [evil('noted'), ...names];
  await expect.poll(async () => new Set(await read_out(page))).toEqual(new Set(notes));

  const saved = await save_to_local(page);
  const { theatre, variables, project_name }: ProjectDocument = JSON.parse(file);
  // A call gets the id of its function when it arrives.
  for (const { block_data_json } of Object.values(theatre.actors))
    for (const record of Object.values(block_data_json.blocks))
      if (record.type === 'procedures_2_callnoreturn')
        record.mutation = expect.stringContaining(`id="${escape_xml(`define ${record.fields.NAME}`)}"`);
  expect(saved).toMatchObject({ theatre, variables, project_name });
  expect(await page.evaluate(() => 'was_here' in window)).toBe(false);
  // A request to the stranger's server would have failed.
  expect(problems).toEqual([]);
});
