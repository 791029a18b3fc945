/*
 * Drives an `Exchange` against an in-memory host, to check that the document ends up right when a
 * lock is refused or relays pile up during a run. Own edits change the host's document before they
 * are submitted, while relays and answers reach it only through the exchange's queue. The outcome
 * is read from that document and from the mocked callbacks.
 */
import type { Doc, JSONOpList } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import { AckCode, apply_ops, rebase } from '#coll';
import { Exchange } from './exchange.ts';

const CAT = ['theatre', 'actors', 'cat'];
const add_block = (id: string) => [...CAT, 'block_data_json', 'blocks', id, { i: {} }];
const with_blocks = (blocks: Doc) => ({ theatre: { actors: { cat: { block_data_json: { blocks } } } } });
/**
 * Without `ws_data` the answer brings no scripts to put back, so the exchange replaces nothing.
 */
const refusal = (ws_data?: Doc) => ({
  code: AckCode.WorkspaceReplaced,
  length: 0,
  current_data: { type: 'ws', data: { ws_data } },
});

function start() {
  const host = {
    doc: with_blocks({}) as Doc,
    is_running: false,
    is_busy: () => host.is_running,
    apply(ops: JSONOpList[]) {
      host.doc = apply_ops(host.doc, ops);
    },
    scripts_of: () => undefined,
    send: vi.fn(),
    on_too_far_behind: vi.fn(),
  };
  const exchange = new Exchange(host, 0, host.doc);
  exchange.start();
  return {
    host,
    exchange,
    relay: (...ops: JSONOpList[]) => exchange.take_relay({ op: [ops], user_id: 2 }),
    async edit(op: JSONOpList, lock?: string) {
      // The exchange only records and sends own edits, so the document must already contain them.
      host.apply([op]);
      exchange.submit({ ops: [op], lock });
    },
  };
}

test('a refused workspace takes the holder’s scripts; what was buffered for it goes, the rest is sent', async () => {
  const { host, exchange, relay, edit } = start();
  await edit(add_block('sent'), 'cat');
  await edit(add_block('buffered'), 'cat');
  await edit(['name', { i: 'Ours' }]);
  relay(add_block('theirs'));
  // The relay has waited for this answer. Its operation on the refused scripts is then skipped, as
  // `ws_data` already includes it.
  exchange.take_ack(refusal({ blocks: { theirs: {} } }));
  expect(host.doc).toEqual({ ...with_blocks({ theirs: {} }), name: 'Ours' });
  expect(host.send).toHaveBeenLastCalledWith(1, { ops: [['name', { i: 'Ours' }]] });
});

test('relays wait for the answer about a lock: they must not meet an edit that the server has dropped', async () => {
  const { host, exchange, relay, edit } = start();
  const delete_old = [...CAT, 'block_data_json', 'blocks', 'old', { r: true }];
  relay(add_block('old'));
  await edit(delete_old, 'cat');
  await edit(add_block('buffered'), 'cat');
  relay(delete_old, add_block('theirs'));
  // The relay is still held back: `theirs` is missing, and `old` is gone only through the own
  // deletion.
  expect(host.doc).toEqual(with_blocks({ buffered: {} }));
  exchange.take_ack(refusal({ blocks: { theirs: {} } }));
  expect(host.doc).toEqual(with_blocks({ theirs: {} }));
  expect(host.send).toHaveBeenCalledOnce();
});

test('a refused workspace may have been edited and deleted meanwhile', async () => {
  const { host, exchange, relay, edit } = start();
  await edit(add_block('sent'), 'cat');
  relay(add_block('theirs'));
  // The deletion has to be expressed as it applies once `theirs` exists.
  relay(...rebase([[...CAT, { r: true }]], add_block('theirs')).own);
  exchange.take_ack(refusal());
  expect(host.doc).toEqual({ theatre: { actors: {} } });
});

test.each([
  ['100 are applied', 100, false, false],
  ['101 reload the work', 101, false, true],
  ['101 are applied if a reload would lose an own edit', 101, true, false],
])('operations held during a run: %s', async (_, count, has_edited, reloads) => {
  const { host, exchange, relay, edit } = start();
  host.is_running = true;
  if (has_edited) await edit(['name', { i: 'Ours' }]);
  // Each relay also lets the exchange notice that the host is busy; the backlog is measured only
  // at the first drain after that. The limit is exclusive: 100 > 100 is false, 101 > 100 is true.
  for (let n = 0; n < count; n++) relay(add_block(`block ${n}`));
  host.is_running = false;
  exchange.drain();
  expect(host.on_too_far_behind).toHaveBeenCalledTimes(Number(reloads));
  expect(JSON.stringify(host.doc).includes(`block ${count - 1}`)).toBe(!reloads);
});
