import { type CloudValue, type ListAction, MAX_NUM_LIST_ACTIONS_IN_QUEUE } from '#cloud_data';
import { exact_arithmetic } from '#vorn';

export type PublicUpdate = { action: 'set' | 'inc'; value: CloudValue };

const sum = (a: CloudValue, b: CloudValue) => Number(exact_arithmetic(Number(a), Number(b), 'ADD'));
const param_type = (value: CloudValue) => (typeof value === 'string' ? 'string' : 'number');

/** What a program has changed since the last send, by cvid. Each `take_` gives a message, or nothing. */
export class WriteQueues {
  private readonly public_batch = new Map<string, PublicUpdate>();
  private readonly private_batch = new Map<string, CloudValue>();
  private readonly list_batch = new Map<string, (ListAction & { id: string; cvid: string })[]>();

  /** A variable has one update at most: its last set plus the later increments, or the sum of all increments. */
  queue_public_update(cvid: string, update: PublicUpdate) {
    const pending = this.public_batch.get(cvid);
    if (pending && update.action === 'inc') pending.value = sum(pending.value, update.value);
    else this.public_batch.set(cvid, { ...update });
  }

  queue_private_update(cvid: string, value: CloudValue) {
    this.private_batch.set(cvid, value);
  }

  /** Actions beyond the limit are dropped. */
  queue_list_action(cvid: string, id: string, action: ListAction) {
    const pending = this.list_batch.get(cvid) ?? [];
    if (pending.length < MAX_NUM_LIST_ACTIONS_IN_QUEUE) pending.push({ id, ...action, cvid });
    this.list_batch.set(cvid, pending);
  }

  /** The service's value with what it has not counted yet: without that, a counter would jump back at each echo. */
  with_pending(cvid: string, value: CloudValue, sent: PublicUpdate[]): CloudValue {
    return [...sent, this.public_batch.get(cvid)].reduce<CloudValue>((before, change) => {
      if (!change) return before;
      return change.action === 'set' ? change.value : sum(before, change.value);
    }, value);
  }

  take_public() {
    return take(this.public_batch)?.map(([cvid, update]) => ({
      cvid,
      ...update,
      param_type: param_type(update.value),
    }));
  }

  take_private() {
    return take(this.private_batch)?.map(([cvid, value]) => ({ cvid, value, param_type: param_type(value) }));
  }

  take_lists() {
    const entries = take(this.list_batch);
    return entries && Object.fromEntries(entries);
  }
}

function take<T>(batch: Map<string, T>) {
  if (batch.size === 0) return undefined;
  const entries = [...batch];
  batch.clear();
  return entries;
}
