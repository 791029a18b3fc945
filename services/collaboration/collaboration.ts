import type { IncomingMessage } from 'node:http';
import { z } from 'zod';
import { AckCode, CollRemovalReason, InviteError, SOCKET_PATH } from '#coll';
import { limit_tries } from '../accounts/limit_tries.ts';
import { find_user_id } from '../accounts/sessions.ts';
import { type Database, transaction } from '../database.ts';
import { bad_input, json, query, refusal } from '../input.ts';
import type { Service } from '../service.ts';
import { create_member_table, is_member, member_work, members_of } from '../works/work_members.ts';
import { own_work } from '../works/work_store.ts';
import { bar_from_invite, create_invite_tables, delete_invite, invite_code_of, invited_work } from './invites.ts';
import { message_id } from './messages.ts';
import { Room } from './room.ts';
import { create_document_tables } from './shared_document.ts';

const MAX_MEMBERS = 10;
const MEMBERS = '/coll/tavlon/collaborator';

const invite_refusal = (error_code: string, error_message: string) => ({ data: { error_code, error_message } });

const full_work = () => invite_refusal(InviteError.Full, 'The work has all the members it can have.');

const is_user = (db: Database, id: number) => db.get('select 1 from users where id = ?', id) !== null;

/** Who edits a work together, how they are invited, and the socket on which they do it. */
export const collaboration: Service = (context) => {
  const { app, db, signed_in, open_socket } = context;
  create_member_table(db);
  create_invite_tables(db);
  create_document_tables(db);
  const rooms = new Map<number, Room>();

  const is_of_member = ({ url = '', headers }: IncomingMessage) =>
    is_member(db, new URL(url, 'http://server').searchParams.get('work_id') ?? '', find_user_id(db, headers.cookie));
  const io = open_socket(SOCKET_PATH, is_of_member);
  // On a full Wi-Fi a class takes more than a minute to get a large project, and pings wait behind it.
  io.engine.opts.pingTimeout = 60_000;
  io.on('connection', (socket) =>
    socket.once('join', (work_id) => {
      try {
        const user = admit(db, z.int().parse(work_id), socket.data.user_id);
        const room = rooms.get(work_id) ?? new Room(context, work_id, () => rooms.delete(work_id));
        rooms.set(work_id, room);
        const { editor_id, since } = socket.handshake.query;
        room.join(socket, user, message_id.parse(editor_id), Number(since) || undefined);
      } catch {
        const eliminated_code = removal_of(db, work_id, socket.data.user_id);
        if (eliminated_code) socket.emit('svr_coll_user_eliminated', { eliminated_code });
        socket.emit('join_ack', { code: AckCode.Failed });
        socket.disconnect();
      }
    }),
  );

  const tell_members = (work_id: number) => rooms.get(work_id)?.tell('svr_coll_user_change', members_of(db, work_id));
  const add_member = (work_id: number, user_id: number) =>
    db.run('insert or ignore into work_members values(?, ?)', [work_id, user_id]);
  const remove_member = (work_id: number, user_id: number) =>
    db.run('delete from work_members where work_id = ? and user_id = ?', [work_id, user_id]);

  app.post('/coll/tavlon/:id', signed_in, (c) => {
    const work = own_work(db, c.req.param('id'), c.var.user_id);
    add_member(work.id, work.user_id);
    return c.json({ data: {} });
  });

  app.get(`${MEMBERS}/:id`, signed_in, (c) => {
    const { id } = member_work(db, c.req.param('id'), c.var.user_id);
    return c.json({ data: { items: members_of(db, id), max_number_of_people: MAX_MEMBERS } });
  });

  app.delete(`${MEMBERS}/:id`, signed_in, query({ coll_user_id: z.coerce.number().int() }), (c) => {
    const work = own_work(db, c.req.param('id'), c.var.user_id);
    const { coll_user_id } = c.req.valid('query');
    if (coll_user_id === work.user_id) throw bad_input();
    transaction(db, () => {
      remove_member(work.id, coll_user_id);
      bar_from_invite(db, work.id, coll_user_id);
    });
    rooms.get(work.id)?.expel(CollRemovalReason.UserDel, coll_user_id);
    tell_members(work.id);
    return c.json({ data: {} });
  });

  app.delete(`${MEMBERS}/leave-coll-himself/:id`, signed_in, (c) => {
    const { user_id } = c.var;
    const work = member_work(db, c.req.param('id'), user_id);
    if (user_id === work.user_id) throw bad_input();
    remove_member(work.id, user_id);
    rooms.get(work.id)?.disconnect(user_id);
    tell_members(work.id);
    return c.json({ data: {} });
  });

  app.get(`${MEMBERS}/code/:id`, signed_in, (c) => {
    const work = own_work(db, c.req.param('id'), c.var.user_id);
    if (!is_member(db, work.id, work.user_id)) throw bad_input();
    return c.json({ data: { invite_code: invite_code_of(db, work.id) } });
  });

  app.delete(`${MEMBERS}/code/:id`, signed_in, (c) => {
    delete_invite(db, own_work(db, c.req.param('id'), c.var.user_id).id);
    return c.json({ data: {} });
  });

  const invited: typeof signed_in = async (c, next) =>
    find_user_id(db, c.req.header('cookie'))
      ? signed_in(c, next)
      : c.json(invite_refusal(InviteError.SignedOut, 'Sign in first.'), 403);
  app.post(`${MEMBERS}/code/add-collaborator`, invited, limit_tries(), json({ invite_code: z.string() }), (c) => {
    const { user_id } = c.var;
    const work_id = invited_work(db, c.req.valid('json').invite_code, user_id);
    if (!work_id) return c.json(invite_refusal(InviteError.Invalid, 'The code is not valid.'), 422);
    if (!is_member(db, work_id, user_id) && members_of(db, work_id).length >= MAX_MEMBERS)
      return c.json(full_work(), 422);
    add_member(work_id, user_id);
    tell_members(work_id);
    return c.json({ data: work_id });
  });

  app.post(
    '/api/coll/tavlon/addCollaborators',
    signed_in,
    json({ work_id: z.coerce.number().int(), coll_user_ids: z.array(z.int()) }),
    (c) => {
      const { work_id, coll_user_ids } = c.req.valid('json');
      const work = own_work(db, work_id, c.var.user_id);
      const members = new Set([...members_of(db, work.id).map(({ coll_user_id }) => coll_user_id), ...coll_user_ids]);
      if (!is_member(db, work.id, work.user_id) || !coll_user_ids.every((id) => is_user(db, id))) throw bad_input();
      if (members.size > MAX_MEMBERS) return c.json(full_work(), 422);
      transaction(db, () => {
        for (const id of coll_user_ids) add_member(work.id, id);
      });
      tell_members(work.id);
      return c.json({ data: {} });
    },
  );

  // The work service deletes; those who have the work open hear of it afterwards.
  app.on('DELETE', ['/tavlon/common/work/:id/temporarily', '/tarsk/work/:id/temporarily'], async (c, next) => {
    await next();
    if (c.res.ok) rooms.get(Number(c.req.param('id')))?.expel(CollRemovalReason.WorkDel);
  });
};

/** Whoever was away when they were removed, or when the work was deleted, hears of it on coming back. */
function removal_of(db: Database, work_id: unknown, user_id: number | undefined) {
  const work = Number.isSafeInteger(work_id) && db.get('select deleted_at from works where id = ?', Number(work_id));
  if (!work || user_id === undefined) return undefined;
  if (!is_member(db, Number(work_id), user_id)) return CollRemovalReason.UserDel;
  return work.deleted_at ? CollRemovalReason.WorkDel : undefined;
}

function admit(db: Database, work_id: number, user_id: number | undefined) {
  const user = members_of(db, work_id).find(({ coll_user_id }) => coll_user_id === user_id);
  if (!user || member_work(db, work_id, user_id).deleted_at) throw refusal(403, '40204003');
  return user;
}
