import { deepEqual, equal } from 'node:assert/strict';
import { test, vi } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { Friend, lasting, OneProcess } from '../one_process.ts';
import { project } from './edits.ts';

export type Story = {
  /** Of the room; without one, the first friend shares it. */
  doc?: ProjectDocument;
  /** Between two of them, one thing happens; `calm` lets everything happen. */
  acts: (((a: Friend, b: Friend) => void) | 'calm')[];
  /** `heard` is what the two were told and asked, beside what the connection itself has to say. */
  check(doc: ProjectDocument, heard: string[]): void;
  /** Of a server that tells nobody what became of their last message. */
  is_silent?: boolean;
};

export const join_both: Story['acts'] = [(a) => a.join(), (_, b) => b.join(), 'calm'];

export const OF_THE_LINE = ['joined', 'offline', 'reconnecting', 'load'];

/** After so many events, a line breaks, which the server notices now or with the next join; or the services restart. */
type Cut = { after: number; how: 'noticed' | 'unnoticed' | 'restart'; is_of_friend?: boolean };

/** Gives the number of events, and after how many of them the first friend was in step again. */
export async function run({ doc, acts, check, is_silent = false }: Story, cuts: Cut[]) {
  const work = new OneProcess(doc, !is_silent);
  const [a, b] = [new Friend(work, doc ? undefined : project), new Friend(work)] as const;
  const log: string[] = [];
  let count = 0;
  let in_step_after = 0;

  async function next() {
    const [event] = work.events;
    if (event) log.push(`${event.lane} ${event.name}`);
    await work.next();
    if (event) count++;
    const cut = cuts.find(({ after }) => after === count);
    if (event && cut) {
      log.push('cut');
      if (cut.how === 'restart') work.restart();
      else (cut.is_of_friend ? b : a).line?.lose(cut.how === 'noticed');
      in_step_after = 0;
    }
    if (a.is_in_step) in_step_after ||= count;
  }
  for (const act of [...acts, 'calm'] as const) {
    if (act !== 'calm') {
      log.push(String(act));
      act(a, b);
    }
    do await next();
    while (act === 'calm' && work.events.length > 0);
  }
  try {
    const shared = work.document;
    check(
      shared,
      [...a.heard, ...b.heard].filter((what) => !OF_THE_LINE.includes(what)),
    );
    for (const { store, session } of [a, b]) {
      deepEqual(lasting(store.getDoc()), shared);
      equal(session.has_unsent_edits, false);
      for (const { user_id, selected } of [a, b])
        equal(store.getDoc()?.extra?.user_state[user_id]?.current_entity, selected);
    }
  } catch (error) {
    throw new Error(`${log.join('\n')}\n\na heard: ${a.heard}\nb heard: ${b.heard}`, { cause: error });
  }
  return { count, in_step_after };
}

/** Tells each story once for each event in it, after which the line breaks, and for many pairs of them. */
export function test_every_cut(stories: Record<string, Story>) {
  test.each(Object.entries(stories))('%s: the line breaks at any moment, and again', async (_, story) => {
    // The server tells of each of the thousands of edits that it refuses.
    using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { count } = await run(story, []);
    for (let first = 1; first <= count; first++) {
      for (const how of ['noticed', 'unnoticed', 'restart'] as const) {
        const cut = { after: first, how };
        const { in_step_after } = await run(story, [cut]);
        // Until the two are in step again, each in one of the ways.
        for (let second = first + 1; second <= in_step_after; second++)
          if (how === (second % 2 ? 'noticed' : 'unnoticed'))
            await run(story, [cut, { after: second, how, is_of_friend: second % 3 === 0 }]);
      }
    }
  });
}
