import { expect, onTestFinished, test, vi } from 'vitest';
import { apply_ops, insert } from '#document/edit/doc_ops.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { open_project } from '#document/testing/open_project.ts';
import { random_edits, random_numbers } from '#document/testing/random_edits.ts';
import { random_script_edits } from './block_edits.ts';
import { list_faults } from './list_faults.ts';
import { Friend, lasting, OneProcess } from './one_process.ts';

const STEPS = 1200;
/** A seed always gives the same run. After a change to the exchange, try many others: SEED is the first of RUNS. */
const { SEED = 1, RUNS = process.env.SEED ? 1 : 5 } = process.env;
const seeds = Array.from({ length: Number(RUNS) }, (_, index) => Number(SEED) + index);
let random = random_numbers(0);
const pick = <T>(items: T[]) => items[random(items.length)] as T;

function scripts_in(doc: ProjectDocument | null, entity_id: string) {
  const { scenes = {}, actors = {} } = doc?.theatre ?? {};
  return (scenes[entity_id] ?? actors[entity_id])?.block_data_json;
}

test.each(seeds)(
  'three friends on a bad network end with the server’s document, and no edit is lost (SEED=%i)',
  async (seed) => {
    random = random_numbers(seed);
    using log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const project = open_project();
    // Without large images, the runs are quick.
    for (const style of Object.values(project.theatre.styles)) style.url = '';
    for (const entity of Object.values({ ...project.theatre.scenes, ...project.theatre.actors }))
      entity.block_data_json = { blocks: {}, connections: {}, comments: {} };
    const work = new OneProcess({ ...project, toolbox_order: [] });
    const friends = [1, 2, 3].map(() => new Friend(work));
    for (const friend of friends) friend.join();
    const marks: string[] = [];
    /** Scripts of which only one friend knows, and where they are. */
    const notes = new Map<string, { entity_id: string; author: Friend }>();

    // The editor's own operations work on the page's one store: it is lent to each friend in turn.
    let editing = friends[0] as Friend;
    onTestFinished(project_doc_adapter.observe({ edited: (ops) => editing.store.applyOpFromIDE(ops), replaced() {} }));
    const edit_something = random_edits(seed);
    const { edit_blocks, pick_scripts } = random_script_edits(random);
    for (let step = 0; step < STEPS; step++) {
      if (step % 100 === 0) await work.calm_down();
      const friend = pick(friends);
      // The session hears only then that a run has ended.
      await null;
      const doc = friend.store.getDoc();
      const dice = random(100);
      const can_edit = doc && friend.is_open && Object.keys(doc.theatre.scenes).length > 0;
      editing = friend;
      friend.is_elsewhere = random(4) === 0;
      project_doc_adapter.setDoc(doc);
      // The user's edits fit it at any moment, also without a connection.
      const { document } = friend.session.connection;
      if (friend.is_in_step && !friend.is_running) expect({ ...doc, extra: {} }).toEqual({ ...document, extra: {} });
      if (step % 400 === 350) work.restart();
      else if (dice < 3) friend.line?.lose(random(2) === 0);
      else if (dice < 7) friend.run(!friend.is_running && random(2) === 0);
      else if (dice === 7 && friend.is_open && !friend.is_running) {
        const go_back = friend.try_another_work();
        await work.next(pick(work.events)?.lane);
        go_back();
      } else if (dice === 8 && friend.is_open && !friend.session.has_unsent_edits) friend.reload();
      else if (dice === 9) friend.go_offline();
      else if (dice === 10) friend.go_online();
      else if (!can_edit) continue;
      else if (dice < 15) friend.session.connection.release_lock(pick(friend.locks) ?? '');
      else if (dice < 20) friend.select(pick(Object.keys({ ...doc.theatre.scenes, ...doc.theatre.actors })));
      else if (dice < 30) {
        marks.push(`mark ${step}`);
        // In a list, one that arrives twice shows.
        apply_ops(insert(['toolbox_order', 0], `mark ${step}`));
      } else if (dice < 35) {
        const { id: entity_id, path } = pick_scripts();
        notes.set(`note ${step}`, { entity_id, author: friend });
        apply_ops(insert([...path, 'comments', `note ${step}`], { id: `note ${step}`, text: '', location: [step, 0] }));
      } else if (dice < 55) edit_blocks();
      else edit_something();
      // What somebody deletes may come back for a friend who goes on with it, without their own last notes.
      for (const [note, { entity_id, author }] of notes)
        if (author === friend && friend.is_open && !scripts_in(friend.store.getDoc(), entity_id)) notes.delete(note);
      for (let passing = random(6); passing > 0; passing--) await work.next(pick(work.events)?.lane);
    }
    for (const friend of friends) {
      friend.run(false);
      friend.go_online();
    }
    await work.calm_down();
    const on_server = work.document;
    for (const { store, session } of friends) {
      expect(session.has_unsent_edits).toBe(false);
      expect(lasting(store.getDoc())).toEqual(on_server);
    }
    const failures = friends.flatMap(({ heard }) => heard).filter((what) => /Error|refused/.test(what));
    expect(failures).toEqual([]);
    expect([...on_server.toolbox_order].sort()).toEqual([...marks].sort());
    expect(list_faults(on_server)).toEqual([]);
    const lost_notes = [...notes].filter(([note, { entity_id }]) => {
      const scripts = scripts_in(on_server, entity_id);
      return scripts && !scripts.comments[note];
    });
    expect(lost_notes).toEqual([]);
    // Two may each delete one of the last two scenes, or one what another works on. Anything else has drifted apart.
    const refusals = log.mock.calls.filter(([what]) => what === 'Operations were refused:');
    expect(refusals.filter(([, why]) => !/no first scene|would be deleted/.test(why))).toEqual([]);
  },
);
