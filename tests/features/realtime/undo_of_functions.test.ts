import { expect, test, vi } from 'vitest';
import { project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import { open_document } from '#document/open_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { random_numbers } from '#document/testing/random_numbers.ts';
import { link_calls } from '#files/load/link_calls.ts';
import { Plyk, type Workspace } from '#plyk';
import { type History, NAMES, random_script_edits, show_scripts, some_entities, start_history } from './block_edits.ts';
import { project } from './every_cut/edits.ts';
import { calls_in, functions_in, Ledger } from './ledger.ts';
import { Friend, OneProcess } from './one_process.ts';
import { repeat_ids } from './repeatable_ids.ts';

vi.mock('../../../packages/plyk/src/utils/uid.ts', async () => ({
  gen_uid: (await import('./repeatable_ids.ts')).new_id,
}));

/** After a change to functions, try many others: SEED is the first of RUNS. */
const { SEED = 1, RUNS = process.env.SEED ? 1 : 20, STEPS = 60 } = process.env;

/** Of deleted functions, which they know by their names alone, as older files have them. */
const old_calls = () =>
  Plyk.xml.text_to_dom(
    NAMES.reduce(
      (next, name) => `<block type="procedures_2_callnoreturn" id="old ${name}">
        <mutation name="${name}"><procedures_2_parameter_shadow name="far" value="0"/></mutation><field name="NAME">${name}</field>
        <value name="ARG0"><shadow type="math_number"><field name="NUM">7</field></shadow></value><next>${next}</next></block>`,
      '',
    ),
  );

/** Edits the functions of some sprites, each with an undo of its own, and gives what is wrong. */
async function play(seed: number) {
  repeat_ids(seed);
  const project = open_project();
  for (const entity of Object.values({ ...project.theatre.scenes, ...project.theatre.actors }))
    entity.block_data_json = { blocks: {}, connections: {}, comments: {} };
  const [scene = expect.fail('no scene')] = Object.values(project.theatre.scenes);
  project.theatre.scenes.old = { ...scene, id: 'old', block_data_json: Plyk.json.block_dom_to_json(old_calls()) };
  open_project(link_calls(project));
  const get_old_calls = () => calls_in(open_document()).filter(({ id }) => id.startsWith('old'));
  const before_all = get_old_calls();
  const ledger = new Ledger();
  const history: History = new Map();
  let step = 0;
  const { edit_functions } = random_script_edits(random_numbers(seed), () => String(step));
  const faults = () => ledger.wrong_calls(open_document());
  for (; step < Number(STEPS); step++) {
    const before = open_document();
    await edit_functions([], history);
    ledger.note_edit({ name: 'a', offers: [] }, before, open_document());
    if (faults().length > 0) return faults();
  }

  const entities = some_entities().map(({ id }) => id);
  async function go_on(ids: string[], redo: boolean) {
    for (const id of ids) while (show_scripts(id, history).undo(redo)) await new Promise(setImmediate);
  }
  function get_scripts() {
    const doc = open_document();
    // The places of a call whose function is gone depend on what was done again first.
    const calls = calls_in(doc).filter(({ is_off }) => !is_off);
    return Object.fromEntries([...functions_in(doc), ...calls].map((one) => [one.id, one]));
  }

  await go_on(entities, true);
  const top = get_scripts();
  await go_on(entities, false);
  for (const { block_data_json } of some_entities()) expect(block_data_json.blocks).toEqual({});
  expect(get_old_calls()).toEqual(before_all);
  await go_on(entities.toReversed(), true);
  expect(get_scripts()).toEqual(top);
  return faults();
}

test.each(Array.from({ length: Number(RUNS) }, (_, index) => Number(SEED) + index))(
  'calls in all sprites follow their functions through any undo and redo (SEED=%i)',
  async (seed) => expect(await play(seed)).toEqual([]),
);

test('redo brings a function back in a shared work, though undo has brought back one that had its name before', async () => {
  const work = new OneProcess(project);
  const friend = new Friend(work);
  friend.join();
  await work.calm_down();
  const history = start_history(friend.store);
  using _lent = {
    [Symbol.dispose]: project_doc_adapter.observe({
      edited: (ops) => friend.store.applyOpFromIDE(ops),
      replaced() {},
    }),
  };
  async function edit(id: string, change: (workspace: Workspace) => unknown) {
    project_doc_adapter.setDoc(friend.store.getDoc());
    change(show_scripts(id, history));
    await work.calm_down();
  }
  /** What the toolbox offers: first a new function, then calls. */
  const add = (id: string, offered: number) =>
    edit(id, (workspace) =>
      Plyk.xml.dom_to_block(project_procedures.get_all_procedures_xml()[offered] ?? expect.fail(), workspace),
    );
  const get_functions = () => [...functions_in(work.document), ...calls_in(work.document)];

  await add(SCENE, 0);
  const [first] = functions_in(work.document);
  await edit(SCENE, (workspace) => workspace.get_block_by_id(first?.id ?? '')?.dispose());
  await add(SCENE, 0);
  await add(MASCOT, 2);
  const before = get_functions();
  for (const redo of [false, false, true, true]) await edit(SCENE, (workspace) => workspace.undo(redo));
  expect(get_functions()).toEqual(before);
});
