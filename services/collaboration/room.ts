import { randomInt } from 'node:crypto';
import type { JSONOpList } from 'ot-json1';
import type { Socket } from 'socket.io';
import {
  AckCode,
  apply_ops,
  type ClientEvents,
  type CollRemovalReason,
  CollRole,
  type CollUser,
  changes_between,
  consistent_theatre,
  DocBusinessType,
  Force,
  is_lasting,
  LockType,
  PROJECT_VERSION,
  presence_of,
  type ServerEvents,
} from '#coll';
import type { Procedure } from '#plyk/procedure_records';
import type { StoreContext } from '../uploads/uploads.ts';
import { complete_records } from './complete_records.ts';
import { true_calls } from './functions.ts';
import { lock_request, may_write, operation_message, upload_message } from './messages.ts';
import { settle_scripts } from './settle_scripts.ts';
import { SharedDocument } from './shared_document.ts';
import { is_unsaved, mark_as_saved, mark_as_unsaved, newest_version, save_version } from './unsaved_work.ts';

export type MemberSocket = Pick<Socket<ClientEvents, ServerEvents>, 'on' | 'emit' | 'disconnect'>;

type Member = {
  user: CollUser;
  /** Of an editor that names its messages. */
  editor_id?: string;
  /** When the user has gone on in this editor. */
  since: number;
  socket: MemberSocket;
  /** The revision that they have surely seen. Unset once their document is not the room's: they must join again. */
  seen?: number;
  has_presence?: boolean;
};

/** In ms, from the first edit that no version has. Editors save a co-edited work only when they are asked. */
const SAVE_AFTER = 300_000;

/** The user has gone on in another editor. */
function give_way(socket: MemberSocket) {
  socket.emit('svr_repeat_connect');
  socket.disconnect();
}

/** Those who have one work open, and what passes between them. */
export class Room {
  private readonly context: StoreContext;
  private readonly work_id: number;
  private readonly shared: SharedDocument;
  private readonly members = new Map<number, Member>();
  private readonly on_empty: () => void;
  /** Also those that nobody has any more. */
  private readonly function_names = new Map<string, Procedure>();
  /** Set as long as there are edits that no version may have. */
  private save_timer: ReturnType<typeof setTimeout> | undefined;
  /** The newest version when an editor was last asked to save. Unset once there are edits that came later. */
  private version_when_asked: number | undefined;

  constructor(context: StoreContext, work_id: number, on_empty: () => void) {
    this.context = context;
    this.work_id = work_id;
    this.shared = new SharedDocument(context.db, work_id);
    this.on_empty = on_empty;
    // The services ended before the last edits were saved.
    if (is_unsaved(context.db, work_id)) this.plan_save();
  }

  /** Without `known_since`, the user goes on here from now on. */
  join(socket: MemberSocket, user: CollUser, editor_id?: string, known_since?: number) {
    const present = this.members.get(user.coll_user_id);
    if (present && known_since && known_since < present.since) return give_way(socket);
    const since = known_since ?? Date.now();
    const { shared } = this;
    const member: Member = { user, editor_id, since, socket };
    this.members.set(user.coll_user_id, member);
    if (present) give_way(present.socket);
    this.relay(member, this.repair(user.coll_user_id, shared.doc));
    member.seen = shared.revision;
    socket.emit('join_ack', {
      code: shared.doc ? AckCode.Ok : AckCode.NoDocument,
      data: {
        revision: shared.revision,
        doc: shared.doc,
        restored_at: shared.restored_at,
        last_answer: editor_id === undefined ? undefined : shared.last_answer(editor_id),
        since,
      },
      extra: { lock: this.locks() },
    });
    this.tell('svr_user_status_change', this.online_users());
    socket.on('operation', (message) => this.take_operations(member, message));
    socket.on('set_doc', (message) => this.take_document(member, message));
    socket.on('unlock', (message) => this.unlock(member, message));
    socket.on('get_online_user_list', () => socket.emit('get_online_user_list_ack', this.online_users()));
    socket.on('disconnect', () => this.leave(member));
  }

  tell<E extends keyof ServerEvents>(event: E, ...payload: Parameters<ServerEvents[E]>) {
    for (const { socket } of this.members.values()) (socket as Pick<Socket, 'emit'>).emit(event, ...payload);
  }

  /** Without a user, everybody. */
  expel(eliminated_code: CollRemovalReason, user_id?: number) {
    for (const [id, { socket }] of this.members) {
      if (id !== (user_id ?? id)) continue;
      socket.emit('svr_coll_user_eliminated', { eliminated_code });
      socket.disconnect();
    }
  }

  disconnect(user_id: number) {
    this.members.get(user_id)?.socket.disconnect();
  }

  private locks() {
    return [...this.shared.locks].map(([id, user_id]) => ({ type: LockType.WorkSpace, id, user_id }));
  }

  private online_users() {
    return [...this.members].map(([id, { user }]) => ({ id, nickname: user.nickname, avatar_url: user.avatar_url }));
  }

  private others(member: Member) {
    return [...this.members.values()].filter((other) => other !== member && other.seen !== undefined);
  }

  private relay(from: Member, ops: JSONOpList[], to = this.others(from)) {
    if (ops.length === 0) return;
    const relay = { op: [ops], user_id: from.user.coll_user_id, lock: this.locks() };
    for (const { socket } of to) socket.emit('operation_relay', relay);
  }

  /**
   * What an edit lacks, or two have broken that are sound alone, comes right by another. Gives its operations, which
   * everybody must get.
   */
  private repair(user_id: number, before = this.shared.doc): JSONOpList[] {
    const { shared } = this;
    // Whoever opens an older one brings it up to date first.
    if (shared.doc?.version !== PROJECT_VERSION) return [];
    try {
      const known = before ?? shared.doc;
      const ops = complete_records(shared.doc);
      const complete = apply_ops(shared.doc, ops);
      const sound = settle_scripts(known, { ...complete, theatre: consistent_theatre(complete.theatre) });
      const { theatre } = true_calls(known, sound, this.function_names);
      ops.push(...changes_between(complete.theatre, theatre, ['theatre']));
      if (ops.length > 0) shared.submit(user_id, shared.revision, ops);
      return ops;
    } catch (error) {
      // The edits themselves are stored, and their sender knows.
      console.error('What two edits have broken stays so:', first_line(error));
      return [];
    }
  }

  private take_operations(member: Member, message: unknown) {
    if (member.seen === undefined) return;
    const { shared } = this;
    const { socket, user, editor_id } = member;
    try {
      const { id, revision, op, lock } = operation_message.parse(message);
      const sent = op.flat();
      if (!sent.every((one) => may_write(user.coll_user_id, one))) throw new Error('Not this user’s to write.');
      const [workspace] = lock;
      const before = shared.doc;
      const { ops, is_refused } = shared.submit(user.coll_user_id, revision, sent, workspace, {
        editor_id,
        id,
      });
      const replaced = is_refused && {
        code: AckCode.WorkspaceReplaced,
        current_data: { type: LockType.WorkSpace, data: { ws_data: shared.scripts_of(workspace?.id ?? '') } },
      };
      socket.emit('operation_ack', { code: AckCode.Ok, length: ops.length, lock: this.locks(), ...replaced });
      const repairs = ops.some(is_lasting) ? this.repair(user.coll_user_id, before) : [];
      // At once: others could not show what is broken.
      this.relay(member, [...ops, ...repairs]);
      this.relay(member, repairs, [member]);
      if (ops.some(is_lasting)) this.note_edit();
      member.has_presence ||= ops.some(presence_of);
      member.seen = revision;
      shared.forget_before(Math.min(revision, ...this.others(member).map(({ seen = revision }) => seen)));
    } catch (error) {
      console.error('Operations were refused:', first_line(error));
      member.seen = undefined;
      socket.emit('operation_ack', { code: AckCode.NotApplied, length: 0, lock: this.locks() });
    }
  }

  private note_edit() {
    this.version_when_asked = undefined;
    if (this.save_timer) return;
    mark_as_unsaved(this.context.db, this.work_id);
    this.plan_save();
  }

  private plan_save() {
    this.save_timer = setTimeout(() => {
      try {
        this.ask_for_save();
      } catch (error) {
        console.error(`Whether work ${this.work_id} is saved is asked again later:`, error);
        if (!this.save_timer) this.plan_save();
      }
    }, SAVE_AFTER);
  }

  /** Whoever was asked may have left, or failed: only a new version counts. */
  private has_saved() {
    const { version_when_asked, context, work_id } = this;
    return version_when_asked !== undefined && newest_version(context.db, work_id) > version_when_asked;
  }

  /** For a version in the work's history, to which the author can return after a mishap. */
  private ask_for_save() {
    const { db } = this.context;
    this.save_timer = undefined;
    if (this.has_saved()) return void mark_as_saved(db, this.work_id);
    this.version_when_asked = newest_version(db, this.work_id);
    this.plan_save();
    const able = [...this.members.values()].filter(({ seen }) => seen !== undefined);
    // Not always the same one, who may be unable to save.
    able[randomInt(able.length || 1)]?.socket.emit('svr_save_work');
  }

  /** What no editor has saved becomes a version. */
  private save(user_id: number) {
    const { doc } = this.shared;
    if (!this.save_timer || !doc) return;
    if (this.has_saved()) mark_as_saved(this.context.db, this.work_id);
    else save_version(this.context, this.work_id, user_id, doc);
    clearTimeout(this.save_timer);
    this.save_timer = undefined;
  }

  private take_document(member: Member, message: unknown) {
    const { shared } = this;
    try {
      const { id, doc, force, business_type } = upload_message.parse(message);
      // Only the author may put another document in its place; whoever opens one of an older format brings it up to date.
      const is_update = doc.version === PROJECT_VERSION && Number(shared.doc?.version) < PROJECT_VERSION;
      const may_replace = member.user.role === CollRole.Author || is_update;
      if (shared.doc && !(force === Force.Yes && may_replace)) {
        member.seen = undefined;
        member.socket.emit('set_doc_ack', { code: AckCode.Reload, business_type });
        return;
      }
      // Friends have gone on building while the author looked for an older version.
      this.save(member.user.coll_user_id);
      shared.replace(doc, business_type === DocBusinessType.RESTORE_HISTORY_VERSION, {
        editor_id: member.editor_id,
        id,
      });
      member.socket.emit('set_doc_ack', { code: AckCode.Ok, business_type });
      for (const one of this.members.values()) {
        one.seen = one === member ? 0 : undefined;
        one.has_presence = false;
        if (one !== member) one.socket.emit('set_doc_relay', { revision: 0, doc, business_type });
      }
      this.tell('svr_unlock', { lock: [] });
    } catch (error) {
      console.error('A document was refused:', first_line(error));
      member.socket.emit('set_doc_ack', { code: AckCode.Failed });
    }
  }

  private unlock(member: Member, message: unknown) {
    const { locks } = this.shared;
    const id = lock_request.safeParse(message).data?.id ?? '';
    const is_own = locks.get(id) === member.user.coll_user_id && locks.delete(id);
    const lock = this.locks();
    member.socket.emit('unlock_ack', { code: AckCode.Ok, lock });
    if (is_own) for (const { socket } of this.others(member)) socket.emit('svr_unlock', { lock });
  }

  private leave(member: Member) {
    const { shared, members } = this;
    const user_id = member.user.coll_user_id;
    if (members.get(user_id) === member) members.delete(user_id);
    if (members.size === 0) {
      try {
        this.save(user_id);
      } catch (error) {
        console.error(`No version of work ${this.work_id} could be saved, which its next editor makes good:`, error);
      }
      clearTimeout(this.save_timer);
      return this.on_empty();
    }
    for (const [id, holder] of shared.locks) if (holder === user_id) shared.locks.delete(id);
    if (member.has_presence) {
      const removal = ['extra', 'user_state', String(user_id), { r: true }];
      this.relay(member, shared.submit(user_id, shared.revision, [removal]).ops);
    }
    for (const { socket } of this.others(member)) socket.emit('svr_unlock', { lock: this.locks() });
    this.tell('svr_user_status_change', this.online_users());
  }
}

const first_line = (error: unknown) => String(error).replace(/\s+/g, ' ').slice(0, 160);
