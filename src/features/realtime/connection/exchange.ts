import type { Doc, JSONOp, JSONOpList } from 'ot-json1';
import {
  AckCode,
  apply_ops,
  is_safe_op,
  type OperationAck,
  type OperationRelay,
  presence_of,
  workspace_of,
} from '#coll';
import { OfflineEdits } from './offline_edits.ts';
import { type Edit, OtClient } from './ot_client.ts';

/** With more operations than this held back during a run or a load, the work is reloaded. */
const MAX_SERVER_OP_BUFFER = 100;

type ExchangeHost = {
  /** A program runs or a project loads: the document must stay as it is. */
  is_busy(): boolean;
  /** Throws when the operations do not fit the document. */
  apply(ops: JSONOpList[], user_id?: string): void;
  scripts_of(entity_id: string): Doc | undefined;
  send(revision: number, edit: Edit): void;
  on_too_far_behind(): void;
};

type Relay = { ops: JSONOpList[]; user_id: string };

const is_relay = (message: Relay | OperationAck): message is Relay => 'ops' in message;
const count_edits = (ops: JSONOpList[]) => ops.filter((op) => op[0] !== 'extra').length;

/**
 * The flow of operations between one copy of the document and the server. Relays and acknowledgements wait in one
 * queue and count in the order in which they came: an operation is moved past exactly those that it was on the server.
 */
export class Exchange {
  private readonly host: ExchangeHost;
  private readonly client: OtClient;
  private readonly inbox: (Relay | OperationAck)[] = [];
  private has_document = false;
  private was_busy = false;
  /** Of the scripts that the next answer replaces. */
  private refused_path: JSONOpList | undefined;
  /** The document as the server had it after the last message that was worked off. */
  private shared: Doc;

  constructor(host: ExchangeHost, revision: number, shared: Doc) {
    this.host = host;
    this.shared = shared;
    this.client = new OtClient(revision, host.send);
  }

  /** False until the editor holds the document of the first revision. */
  get is_started() {
    return this.has_document;
  }

  get has_pending_edits() {
    return this.client.pending.some(({ ops }) => count_edits(ops) > 0);
  }

  needs_lock(entity_id: string) {
    return this.client.pending.some(({ lock }) => lock === entity_id);
  }

  /** With `is_uploading`, edits wait for the acknowledgement of the document. */
  start(is_uploading = false) {
    this.has_document = true;
    if (is_uploading) this.client.pause();
  }

  /** What the server has by now, while the editor holds no document of this exchange yet. */
  latest_document() {
    for (const relay of this.inbox.splice(0).filter(is_relay))
      this.shared = apply_ops(
        this.shared,
        relay.ops.map((op) => this.client.applyServer(op)),
      );
    return this.shared;
  }

  /** The connection is lost: what the server may not have waits for the next one. */
  interrupt() {
    return new OfflineEdits(this.shared, this.client.outstanding, this.client.buffer);
  }

  submit(edit: Edit) {
    this.client.applyClient(edit);
  }

  /** Throws when the operations are unsafe, as `drain` does. */
  take_relay({ op, user_id }: OperationRelay) {
    const ops = op.flat();
    if (!ops.every(is_safe_op)) throw new Error('A relayed operation is malformed.');
    this.inbox.push({ ops, user_id: String(user_id) });
    this.drain();
  }

  take_ack(ack: OperationAck) {
    this.inbox.push(ack);
    this.drain();
  }

  /** Works off what may be applied now. Throws when an operation does not fit: the exchange is then beyond repair. */
  drain() {
    if (!this.has_document) return;
    if (this.is_too_far_behind()) return this.host.on_too_far_behind();
    while (this.take_next());
  }

  /** A reload is quicker than catching up, but not at the price of the user's own edits. */
  private is_too_far_behind() {
    const has_waited = this.was_busy;
    this.was_busy = this.host.is_busy();
    if (!has_waited || this.was_busy || this.has_pending_edits) return false;
    return count_edits(this.inbox.filter(is_relay).flatMap(({ ops }) => ops)) > MAX_SERVER_OP_BUFFER;
  }

  private take_next() {
    const { inbox, client } = this;
    const [next] = inbox;
    if (!next) return false;
    const is_harmless = is_relay(next) ? next.ops.every(presence_of) : next.code !== AckCode.WorkspaceReplaced;
    if (!is_harmless && this.host.is_busy()) return false;
    if (client.awaited_lock && !is_harmless) {
      // Only the answer tells which of the own operations the server has moved past these.
      const answer = inbox.find((message): message is OperationAck => !is_relay(message));
      if (!answer) return false;
      if (answer.code === AckCode.WorkspaceReplaced) this.refused_path ??= client.drop_locked_ops();
    }
    inbox.shift();
    const refused = this.refused_path?.[2];
    if (is_relay(next)) {
      this.shared = apply_ops(this.shared, next.ops);
      // The answer's scripts include those of the refused workspace.
      const moved = next.ops.map((op) => client.applyServer(refused && workspace_of(op) === refused ? null : op));
      this.apply(moved, next.user_id);
    } else {
      this.shared = apply_ops(this.shared, client.outstanding?.ops ?? []);
      client.serverAck(next.length, () => this.replace_refused_scripts(next));
    }
    return true;
  }

  /** As an operation of the server, which sweeps the buffered edits of those scripts away. */
  private replace_refused_scripts({ current_data }: OperationAck) {
    const path = this.refused_path;
    const scripts = current_data?.data.ws_data;
    this.refused_path = undefined;
    if (!path || !scripts) return;
    const replacement = [...path, { r: this.host.scripts_of(String(path[2])) ?? true, i: scripts }];
    if (!is_safe_op(replacement)) throw new Error('The scripts of an answer are malformed.');
    this.apply([this.client.transform(replacement)]);
  }

  private apply(ops: JSONOp[], user_id?: string) {
    const left = ops.filter((op) => op !== null);
    if (left.length > 0) this.host.apply(left, user_id);
  }
}
