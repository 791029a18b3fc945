import { expect, vi } from 'vitest';
import { apply_ops, insert } from '#document/edit/doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { open_project } from '#document/testing/open_project.ts';
import { random_edits } from '#document/testing/random_edits.ts';
import { random_numbers } from '#document/testing/random_numbers.ts';
import { check_project } from '../../../services/collaboration/document_shape.ts';
import { forget_removed, type History, random_script_edits, start_history } from './block_edits.ts';
import { Ledger } from './ledger.ts';
import { list_faults } from './list_faults.ts';
import { Friend, lasting, OneProcess } from './one_process.ts';
import { random_project_edits } from './project_edits.ts';
import { repeat_ids } from './repeatable_ids.ts';

/** The longest time for which a line hangs, in one run or another. Friends need half a second for an edit. */
const STALLS = [40, 120, 400];

function start_project(): ProjectDocument {
  const project = open_project();
  // Without large images, the runs are quick.
  for (const style of Object.values(project.theatre.styles)) style.url = `uploaded ${style.id}`;
  for (const entity of Object.values({ ...project.theatre.scenes, ...project.theatre.actors }))
    entity.block_data_json = { blocks: {}, connections: {}, comments: {} };
  return { ...project, toolbox_order: [] };
}

/**
 * Lets three friends edit one project on a bad network, and gives what is wrong in the end. A seed always gives the same
 * steps, also when some are left out.
 */
export async function play(seed: number, steps: number[], tell: (what: string) => void = () => {}) {
  using log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let step = 0;
  let random_in_step = random_numbers(seed);
  const random = (below: number) => random_in_step(below);
  const pick = <T>(items: T[]) => items[random(items.length)] as T;
  const work = new OneProcess(start_project());
  const friends = [1, 2, 3].map(() => new Friend(work));
  for (const friend of friends) friend.join();
  const ledger = new Ledger();

  // The editor's own operations work on the page's one store: it is lent to each friend in turn.
  let editing = friends[0] as Friend;
  const stop = project_doc_adapter.observe({ edited: (ops) => editing.store.applyOpFromIDE(ops), replaced() {} });
  using _lent = { [Symbol.dispose]: stop };
  const { edit_blocks, edit_functions, pick_scripts } = random_script_edits(random, () => String(step), tell);
  const { fill_list, draw, publish_images, edit_messages, delete_something } = random_project_edits(random, () =>
    String(step),
  );

  const histories = new Map<Friend, History>();
  function history_of(friend: Friend): History {
    const history = histories.get(friend) ?? start_history(friend.store);
    histories.set(friend, history);
    return history;
  }

  /** With an actor or scene goes what could be undone there, also when it comes back. */
  function forget_gone() {
    for (const [{ store }, history] of histories) {
      const { scenes = {}, actors = {} } = store.getDoc()?.theatre ?? {};
      for (const id of history.keys()) if (!(id in scenes) && !(id in actors)) history.delete(id);
    }
  }

  /** Until which step nothing passes there. */
  const stalls = new Map<string, number>();
  const told: Record<string, number> = {};
  async function let_pass() {
    const events = work.events.filter(({ lane }) => (stalls.get(lane) ?? 0) <= step);
    if (events.length === 0) return;
    const { lane } = pick(events);
    tell(`    ${lane} ${events.find((event) => event.lane === lane)?.name}`);
    await work.next(lane);
    forget_gone();
    for (const { name, heard } of friends)
      if (heard.length > (told[name] ?? 0)) tell(`    ${name}: ${heard.slice(told[name])}`);
    for (const { name, heard } of friends) told[name] = heard.length;
  }

  // What is frequent in one run never happens in another.
  const random_mix = random_numbers(seed);
  const longest_stall = STALLS[random_mix(3)] as number;
  const most_windows = 3 + random_mix(6);
  const kinds = [10, 7, 23, 25, 5, 5, 3, 37, 5].flatMap((usual, kind) =>
    Array<number>(usual * ([0, 1, 1, 4][random_mix(4)] as number)).fill(kind),
  );

  function edit(friend: Friend) {
    const held = friend.is_elsewhere ? [] : friend.held;
    const edits = [
      () => apply_ops(insert(['toolbox_order', 0], `mark ${step}`)),
      () => {
        const note = { id: `note ${step}`, text: '', location: [step, 0] };
        apply_ops(insert([...pick_scripts().path, 'comments', note.id], note));
      },
      () => edit_blocks(held, history_of(friend)),
      () => edit_functions(held, history_of(friend)),
      fill_list,
      () => draw(friend),
      edit_messages,
      () => {
        const { styles } = open_document().theatre;
        random_edits(random(1e6))();
        publish_images(friend, styles);
      },
      delete_something,
    ];
    return edits[pick(kinds)]?.();
  }

  for (step of steps) {
    random_in_step = random_numbers(seed * 1e5 + step);
    repeat_ids(seed * 1e5 + step);
    if (step % 100 === 0) {
      for (const friend of friends) friend.has_no_storage = false;
      await work.calm_down();
    }
    const friend = pick(friends.filter(({ is_gone }) => !is_gone));
    // As in a page, the session is done with one event before the next.
    await new Promise(setImmediate);
    const doc = friend.store.getDoc();
    const dice = random(100);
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
      await let_pass();
      go_back();
    } else if (dice === 8 && friend.is_open && !friend.session.has_unsent_edits) friend.reload();
    else if (dice === 9) friend.go_offline();
    else if (dice === 10) friend.go_online();
    else if (dice === 11) stalls.set(`${friend.name} ${pick(['sends', 'hears'])}`, step + random(longest_stall));
    else if (dice === 12) friend.has_no_storage = !friend.has_no_storage && random(3) === 0;
    else if (dice === 13 && friends.length < most_windows) {
      // They come back to the first one later.
      stalls.set(`${friend.name} page`, step + random(longest_stall));
      const second = new Friend(work, undefined, friend.user_id);
      friends.push(second);
      second.join();
    } else if (!doc || !friend.is_open || friend.is_loading) continue;
    else if (dice < 16) friend.session.connection.release_lock(pick(friend.locks) ?? '');
    else if (dice < 20) friend.select(pick(Object.keys({ ...doc.theatre.scenes, ...doc.theatre.actors })));
    else {
      const before = friend.document;
      await edit(friend);
      forget_removed(before);
      forget_gone();
      tell(`${step} ${friend.name}: ${ledger.note_edit(friend, before, friend.document)}`);
    }
    for (let passing = random(6); passing > 0; passing--) await let_pass();
  }
  for (const friend of friends) {
    friend.run(false);
    friend.has_no_storage = false;
    friend.go_online();
  }
  await work.calm_down();

  for (const { name, heard } of friends) tell(`in the end ${name} has heard: ${heard}`);
  const { document } = work;
  check_project(document);
  for (const { store, session } of friends.filter(({ is_gone }) => !is_gone)) {
    expect(session.has_unsent_edits).toBe(false);
    expect(lasting(store.getDoc())).toEqual(document);
  }
  // One who has closed a window may have left half an edit, which is made good when the work is opened next.
  for (const friend of friends) friend.go_offline();
  await work.calm_down();
  new Friend(work).join();
  await work.calm_down();
  const on_server = work.document;
  const failures = friends.flatMap(({ heard }) => heard).filter((what) => /Error|refused/.test(what));
  // Two may each delete one of the last two scenes, or one what another works on. Anything else has drifted apart.
  const refusals = log.mock.calls
    .filter(
      ([what, why]) =>
        what === 'Operations were refused:' && !/no first scene|would be deleted|brought it back|this name/.test(why),
    )
    .map(String);
  return [
    ...failures,
    ...refusals,
    ...list_faults(on_server).map(String),
    ...ledger.lost_things(on_server),
    ...ledger.lost_values(on_server),
    ...ledger.wrong_calls(on_server),
  ];
}
