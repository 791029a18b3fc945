import type { Socket } from 'socket.io';
import { z } from 'zod';
import { ConnectState, CV_MAX_LENGTH, LIST_ITEM_MAX_LENGTH, MAX_NUM_LIST_ACTIONS_IN_QUEUE } from '#cloud_data';
import type { Database } from '../database.ts';
import type { Service } from '../service.ts';
import { is_member } from '../works/work_members.ts';
import { player_values } from './cv_values.ts';

const cvid = z.union([z.string(), z.number()]).transform(String);
const value = (max_length: number) => z.union([z.number(), z.string().max(max_length), z.null()]);
const updates = z.array(z.object({ cvid, value: value(CV_MAX_LENGTH), action: z.enum(['set', 'inc']).optional() }));
const list_action = z.object({
  action: z.enum(['append', 'unshift', 'insert', 'delete', 'replace']),
  value: value(LIST_ITEM_MAX_LENGTH).optional(),
  nth: z.union([z.number().min(1), z.enum(['last', 'all'])]).optional(),
});
const list_actions = z.record(z.string(), z.array(list_action).max(MAX_NUM_LIST_ACTIONS_IN_QUEUE));
const ranking_request = z.object({ cvid, limit: z.int().min(1).max(100) });

/** A work's members may play it; once it is published, everybody who is signed in. */
function may_play(db: Database, work_id: number, user_id: number) {
  const work = db.get('select user_id, published_status from works where id = ? and deleted_at is null', work_id);
  return work !== null && (work.published_status === 1 || work.user_id === user_id || is_member(db, work_id, user_id));
}

const update_mark = z.object({ run_id: z.uuid(), number: z.int() });
/** The number of the last update of each run: what a player never heard confirmed comes again, and must not count twice. */
const last_updates = new Map<string, number>();

/** Listens to an event with a payload of this shape. A bad message or a failed write costs only that message. */
function listen<T>(socket: Socket, event: string, shape: z.ZodType<T>, handle: (payload: T) => void) {
  socket.on(event, (payload, mark?: unknown, confirm?: unknown) => {
    const checked = shape.safeParse(payload);
    const { run_id = '', number = 1 } = update_mark.safeParse(mark).data ?? {};
    try {
      if (checked.success && number > (last_updates.get(run_id) ?? 0)) handle(checked.data);
      if (run_id) last_updates.set(run_id, Math.max(number, last_updates.get(run_id) ?? 0));
    } catch (error) {
      console.error(`"${event}" failed`, error);
    }
    // Also after a failure: its player would count with it for ever.
    if (typeof confirm === 'function') confirm();
  });
}

/** Players join a work, read its values and hear of each other's changes. A change is stored before it is told. */
export const cv_socket: Service = ({ db, open_socket }) => {
  const io = open_socket('/cloudstorage');

  function tell_online_users(room: string) {
    const sockets = [...(io.sockets.adapter.rooms.get(room) ?? [])];
    const users = new Set(sockets.map((id) => io.sockets.sockets.get(id)?.data.user_id));
    io.to(room).emit('online_users_change', { total: users.size });
  }

  function admit(socket: Socket, work_id: number, user_id: number) {
    const room = `work ${work_id}`;
    const values = player_values(db, work_id, user_id);
    // Asked at every message: the work may have been taken back, or the member removed.
    const on = <T>(event: string, shape: z.ZodType<T>, handle: (payload: T) => void) =>
      listen(socket, event, shape, (payload) =>
        may_play(db, work_id, user_id) ? handle(payload) : socket.disconnect(),
      );
    on('list_variables', z.unknown(), () => socket.emit('list_variables_done', values.list()));
    on('update_vars', updates, (list) => {
      const changed = values.update_public(list);
      // After the confirmation: its player adds what is not confirmed yet to a value that comes.
      queueMicrotask(() => io.to(room).emit('update_vars_done', changed));
    });
    on('update_private_vars', updates, (list) =>
      socket.emit('update_private_vars_done', { msg: values.update_private(list) ? 'ok' : 'fail' }),
    );
    on('update_lists', list_actions, (lists) => io.to(room).emit('update_lists_done', values.update_lists(lists)));
    on('list_ranking', ranking_request, ({ cvid, limit }) =>
      socket.emit('list_ranking_done', JSON.stringify({ items: values.ranking(cvid, limit) })),
    );
    socket.on('disconnect', () => tell_online_users(room));
    void socket.join(room);
    tell_online_users(room);
  }

  io.on('connection', (socket) => {
    const user_id: number | undefined = socket.data.user_id;
    if (!user_id) {
      socket.emit('error', 'auth_error');
      return void socket.disconnect();
    }
    let joined: number | undefined;
    listen(socket, 'join', z.coerce.number().int().catch(0), (work_id) => {
      const is_admitted = (joined ?? work_id) === work_id && may_play(db, work_id, user_id);
      if (is_admitted && !joined) admit(socket, work_id, user_id);
      if (is_admitted) joined = work_id;
      socket.emit('connect_done', { connect_state: is_admitted ? ConnectState.SUCCESS : ConnectState.FAIL });
    });
  });
};
