/*
 * Plays scenes between one or two Friends who share a OneProcess, and stops them at chosen
 * moments. work.next lets one event happen, on a given lane if one is named, and work.calm_down
 * lets everything happen, so a test can break a line, edit or end a run between two events. What a
 * friend was told gathers in heard, and the work they were offered to keep in offers. Many tests
 * end by comparing the friends' documents with work.document, through lasting.
 */
import { type JSONOpList, moveOp } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import { MASCOT } from '#document/testing/open_project.ts';
import { Friend, lasting, OneProcess } from '../one_process.ts';
import { OF_THE_LINE } from './cuts.ts';
import {
  add_actor,
  add_block,
  define_function,
  delete_actor,
  function_names,
  mark,
  marks,
  number_on,
  project,
  with_actor,
  with_scripts,
  write_number,
} from './edits.ts';

/**
 * Replaces the URL in one step, removing the old value and inserting the new, so the style must
 * exist already.
 */
const draw = (i: string): JSONOpList => ['theatre', 'styles', 'old style', 'url', { r: true, i }];

// The two rows sit on either side of the limit: after 100 edits the run ends quietly, while the
// 101st makes the session load the whole document again.
test.each([
  [100, []],
  [101, ['too_far_behind', 'load']],
])('%i edits of others during a run', async (edits, heard) => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  // Empties the list in place, so that what was heard while joining does not count below.
  a.heard.length = 0;
  a.run(true);
  for (let n = 0; n < edits; n++) b.edit(mark(`b${n}`));
  await work.calm_down();
  // The marks of the friend are held back while the program runs, and must show up only after
  // run(false).
  expect(a.store.getDoc()?.toolbox_order).toEqual([]);
  a.run(false);
  await work.calm_down();
  expect(a.heard).toEqual(heard);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test.each([
  ['are quietly kept apart', false, []],
  ['are told of a line that is lost meanwhile', true, ['offline', 'joined']],
])('two who make functions of one name at the same moment %s', async (_, is_line_lost, heard) => {
  // The declaration with using puts console.error back when the test ends, even if it fails.
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = new OneProcess(with_actor('other'));
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  b.heard.length = 0;
  a.edit(define_function('actors', MASCOT, 'jump'));
  b.edit(define_function('actors', 'other', 'jump'));
  // Both are on their way.
  await null;
  await work.next('a sends');
  await work.next('b sends');
  // The message of b has reached the service by now, but b has not heard what became of it.
  // Sending it again after the next join must not make a third function.
  if (is_line_lost) b.go_offline();
  await work.calm_down();
  b.go_online();
  await work.calm_down();
  expect(b.heard).toEqual(heard);
  expect(function_names(work.document)).toEqual(['jump', 'jump2']);
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
});

test('whoever edits a script just before the document is opened anew is asked about that first, when a friend has, too', async () => {
  const work = new OneProcess(with_scripts('1'));
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.run(true);
  b.edit(write_number('1', 'b'));
  // Together with the number written above, these are more than the 100 edits that a run may miss,
  // so the document is opened anew once the run ends.
  for (let n = 0; n < 101; n++) b.edit(mark(`b${n}`));
  await work.calm_down();
  a.run(false);
  // The session hears only then that a run has ended.
  await null;
  // Written into the old document, before any event can replace it. It collides with the number
  // from b, so a must be offered their own version, exactly once.
  a.edit(write_number('1', 'a'), write_number('1 end', 'a'));
  await work.calm_down();
  expect(a.offers.map(({ open }) => number_on(open, '1'))).toEqual(['a']);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('an image that was made offline is uploaded before the document is opened anew, which forgets it', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.run(true);
  for (let n = 0; n < 101; n++) b.edit(mark(`b${n}`));
  await work.calm_down();
  // The line goes before the run ends, so the document cannot be opened anew until a is online
  // again, and the actor is still made in the old one.
  a.go_offline();
  a.run(false);
  await work.calm_down();
  a.edit(...add_actor('made offline'));
  const opened: (string | undefined)[] = [];
  // Notes the URL at each replacement of the document. The single entry expected below shows that
  // it was replaced once, and that the upload had finished by then; otherwise the entry would be
  // another URL or undefined.
  a.store.observe({ edited() {}, replaced: (doc) => opened.push(doc?.theatre.styles['made offline style']?.url) });
  a.go_online();
  await work.calm_down();
  expect(opened).toEqual(['uploaded made offline style']);
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
});

/**
 * Deletes the actor and its style in one edit, so the image goes with them.
 */
const remove_drawn = (friend: Friend) =>
  friend.edit(...delete_actor(friend, 'old'), ['theatre', 'styles', 'old style', { r: true }]);

/** One has run the program since then, and has just lost the line. */
async function runs_offline(...edits_of_friend: JSONOpList[]) {
  const work = new OneProcess(with_actor('old'));
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  b.edit(draw('first'));
  await work.calm_down();
  a.run(true);
  // These edits reach the service while a is running, and the line breaks before the run ends, so
  // a goes on from a state that lacks them.
  b.edit(...edits_of_friend);
  await work.calm_down();
  a.go_offline();
  return { work, a, b };
}

test('an actor that was drawn on offline and deleted comes back as friends have it, who work on it', async () => {
  const { work, a, b } = await runs_offline(add_block('actors', 'old', 'of the friend'));
  a.edit(draw(''));
  expect(a.session.has_unsent_edits).toBe(true);
  remove_drawn(a);
  a.go_online();
  a.run(false);
  await work.calm_down();
  // The block from the friend brings the actor back, but with the image that the friend knows: the
  // offline drawing was deleted by its own author.
  expect(work.document.theatre.styles['old style']?.url).toBe('first');
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
});

test('an actor comes back with the image that was drawn offline, though another one had taken its place', async () => {
  const { work, a, b } = await runs_offline(draw('second'));
  // Drawn over 'first', as a has not yet seen that the friend has put 'second' in its place.
  a.edit(draw(''));
  a.go_online();
  await work.calm_down();
  remove_drawn(b);
  await work.calm_down();
  // The run is still on, so the deletion by b has not been shown to a, who can still work on the
  // actor. That work brings it back, with the uploaded drawing rather than 'first' or 'second'.
  a.edit(add_block('actors', 'old', 'of the author'));
  a.run(false);
  await work.calm_down();
  expect(work.document.theatre.styles['old style']?.url).toBe('uploaded old style');
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
});

async function let_all_but_uploads_pass(work: OneProcess) {
  // Looks again after each event, as one event may bring about others. Only uploads are left
  // waiting at the end.
  const other = () => work.events.find(({ lane }) => !lane.endsWith('uploads'));
  for (let event = other(); event; event = other()) await work.next(event.lane);
}

test.each([
  ['a work is shared', 'ends after the next join', undefined],
  ['a work is shared', 'fails without a line', undefined],
  ['images were made offline', 'ends after the next join', project],
  ['images were made offline', 'fails without a line', project],
])('%s, the line breaks, and the upload %s: what is made meanwhile gets its URL, too', async (_, end, doc) => {
  const work = new OneProcess(doc);
  // Without a document in the room, a brings one along and shares it, and its image is uploaded
  // from there. Otherwise the first actor is made offline further down.
  const a = new Friend(work, doc ? undefined : with_actor('first'));
  a.join();
  if (doc) {
    await work.calm_down();
    a.go_offline();
    a.edit(...add_actor('first'));
    a.go_online();
  }
  await let_all_but_uploads_pass(work);
  a.go_offline();
  a.edit(...add_actor('second'));
  a.has_no_storage = end === 'fails without a line';
  // Storage fails only while this runs, so the waiting upload fails with the line down. In the
  // other case it stays pending until after the next join.
  if (a.has_no_storage) await work.calm_down();
  a.has_no_storage = false;
  a.go_online();
  await let_all_but_uploads_pass(work);
  await work.calm_down();
  expect(a.heard).not.toContain('upload');
  const { 'first style': first, 'second style': second } = work.document.theatre.styles;
  expect([first?.url, second?.url]).toEqual(['uploaded first style', 'uploaded second style']);
});

test('whoever shares a work as the line breaks is asked about their own, when a friend has shared another one', async () => {
  const work = new OneProcess();
  const [a, b] = ['a', 'b'].map((text) => new Friend(work, { ...project, toolbox_order: [text] })) as [Friend, Friend];
  a.join();
  // Stops when the work of a is about to be delivered but has not been. The room is therefore
  // still empty when b joins, and b's work becomes the shared one.
  while (!work.events.some(({ name }) => name === 'set_doc')) await work.next();
  a.go_offline();
  b.join();
  await work.calm_down();
  a.go_online();
  await work.calm_down();
  expect(a.offers.map(({ open }) => marks(open))).toEqual([['a']]);
  expect(marks(work.document)).toEqual(['b']);
});

test('two who sort one list at the same moment both find it as they have sorted it', async () => {
  const work = new OneProcess({ ...project, toolbox_order: ['1', '2', '3', '4'] });
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  // The first move turns 1 2 3 4 into 2 1 3 4, the second into 1 2 4 3. They touch different
  // pairs, so both can hold: 2 1 4 3.
  a.edit(moveOp(['toolbox_order', 0], ['toolbox_order', 1]) as JSONOpList);
  b.edit(moveOp(['toolbox_order', 2], ['toolbox_order', 3]) as JSONOpList);
  await work.calm_down();
  expect(work.document.toolbox_order).toEqual(['2', '1', '4', '3']);
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
});

test('the lists of one command travel together: no lost line leaves half of it with the others', async () => {
  const work = new OneProcess(project);
  const a = new Friend(work);
  a.join();
  await work.calm_down();
  a.edit(mark('one half'));
  a.edit(mark('other half'));
  // Edits made in one go are sent only after this pause, so a single 'a sends' must carry both
  // halves. With two messages, the second would be lost with the line.
  await null;
  await work.next('a sends');
  a.go_offline();
  expect(marks(work.document)).toEqual(['one half', 'other half']);
});

test('whoever hears that the document could not be shown can reconnect', async () => {
  const work = new OneProcess(project);
  const a = new Friend(work);
  // Fails once only; the next attempt to show the document uses the real method again.
  vi.spyOn(a.store, 'createDocFromTPX').mockImplementationOnce(() => {
    throw new Error('No stage');
  });
  a.join();
  await work.calm_down();
  expect(a.heard).toContain('Error: No stage');
  expect(a.is_in_step).toBe(true);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('what is edited after a load has failed is not lost to the next one', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  vi.spyOn(a.store, 'createDocFromTPX').mockImplementationOnce(() => {
    throw new Error('No stage');
  });
  b.restore({ ...project, project_name: 'Older' });
  // Stops between the failed load and the new connection, while a still has the old document on
  // screen. The mark made there cannot be kept in the restored project, so it must be offered as a
  // copy.
  while (!work.events.some(({ name }) => name === 'reconnects')) await work.next();
  a.edit(mark('in the old one'));
  await work.calm_down();
  expect(a.offers.map(({ open }) => marks(open))).toEqual([['in the old one']]);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('work that had to give way stays until its author has answered, who may join again meanwhile', async () => {
  const work = new OneProcess(with_scripts('1'));
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.go_offline();
  a.edit(write_number('1', 'a'), write_number('1 end', 'a'));
  b.edit(write_number('1', 'b'));
  await work.calm_down();
  a.go_online();
  while (!a.heard.includes('keep a copy?')) await work.next();
  // Being asked is not enough: until there is an answer, the work still counts as unsent, and
  // joining again must not drop it.
  expect(a.session.has_unsent_edits).toBe(true);
  a.join();
  await work.calm_down();
  expect(a.offers.map(({ open }) => number_on(open, '1'))).toContain('a');
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('an image that is made without a line, while its author is asked about a script, gets its URL, too', async () => {
  const work = new OneProcess(with_scripts('1'));
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.go_offline();
  a.edit(write_number('1', 'a'), write_number('1 end', 'a'));
  b.edit(write_number('1', 'b'));
  await work.calm_down();
  a.go_online();
  while (!a.heard.includes('keep a copy?')) await work.next();
  // The question about the script is still open when the line goes, so the new image has to wait
  // for its upload behind that.
  a.go_offline();
  a.edit(...add_actor('new'));
  await work.calm_down();
  a.go_online();
  await work.calm_down();
  expect(work.document.theatre.styles['new style']?.url).toBe('uploaded new style');
});

test('a project that nobody could open stays with whoever has made it, who hears of it once', async () => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = new OneProcess(project);
  const a = new Friend(work);
  a.join();
  await work.calm_down();
  // Puts an object where the name belongs. The edit must be refused and a offered a copy, each
  // once, after which a is back in step with the service.
  a.edit(['theatre', 'actors', MASCOT, 'name', { r: true, i: {} }]);
  await work.calm_down();
  expect(a.heard.filter((what) => !OF_THE_LINE.includes(what))).toEqual(['refused', 'keep a copy?']);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('what is edited during an attempt to open another work reaches the others', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(mark('sent'));
  // No event has run yet, so even the first mark is still on its way when the attempt begins.
  // Going back must keep it along with those made meanwhile, without asking about a copy.
  const go_back = a.try_another_work();
  a.edit(mark('edited meanwhile'));
  b.edit(mark('of the friend'));
  go_back();
  await work.calm_down();
  expect(marks(work.document)).toEqual(['edited meanwhile', 'of the friend', 'sent']);
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
  expect(a.heard).not.toContain('keep a copy?');
});

test('whoever looks for another work during a load has nothing left to save afterwards', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.heard.length = 0;
  b.restore(project);
  // The restored project is on its way to a, who has not heard of it, so the next mark goes into a
  // document that is about to be replaced.
  while (!work.events.some(({ name }) => name === 'set_doc_relay')) await work.next();
  a.edit(mark('lost to it'));
  while (!a.heard.includes('load')) await work.next();
  const go_back = a.try_another_work();
  await work.calm_down();
  go_back();
  await work.calm_down();
  expect(a.heard).toContain('keep a copy?');
  // The lost mark was offered as a copy, so it must not count as unsent as well, although the
  // attempt began in the middle of the load.
  expect(a.session.has_unsent_edits).toBe(false);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});
