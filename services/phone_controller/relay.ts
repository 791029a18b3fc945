import type { Socket as Connection } from 'node:net';
import type { Server, Socket } from 'socket.io';
import { EClientType, EMobile, ESocketEvents, type HostData, type MobileList, READINGS } from '#phone_protocol';
import { ask_together } from './ask_together.ts';

const { FORCE_DISCONNECT, MOBILE_LIST } = ESocketEvents;

const FROM_EDITOR = [ESocketEvents.GET_ROCKER, ESocketEvents.GET_SLOPE_VALUE, ESocketEvents.VIBRATE, FORCE_DISCONNECT];
const FROM_PHONE = [
  ESocketEvents.SLIDE,
  ESocketEvents.SLOPE,
  ESocketEvents.SHAKE,
  ESocketEvents.FUNC_BTN_DOWN,
  ESocketEvents.FUNC_BTN_UP,
  ESocketEvents.FUNC_BTN_CLICK,
];

const fields_of = (payload: unknown): Record<string, unknown> =>
  typeof payload === 'object' && payload !== null && Object.getPrototypeOf(payload) === Object.prototype
    ? (payload as Record<string, unknown>)
    : {};

/**
 * Passes messages between two phones and one editor, the last that has come; when it leaves, the one before has the
 * phones again. Who may connect as the editor has been checked before.
 */
export function relay_controllers(io: Server, get_host: () => Promise<HostData>) {
  const phones = new Map<unknown, Socket>();
  const editors: Socket[] = [];
  let editor: Socket | undefined;
  const mobile_list = (): MobileList => Object.fromEntries([...phones].map(([device, { id }]) => [device, id]));

  function accept_phone(socket: Socket, device: EMobile) {
    phones.set(device, socket);
    const forward = (event: string, as: string) =>
      socket.on(event, (payload) => editor?.emit(as, { ...fields_of(payload), device }));
    for (const event of FROM_PHONE) forward(event, event);
    for (const [event, names] of Object.entries(READINGS)) forward(event, names[device]);
    socket.on('disconnect', () => {
      phones.delete(device);
      editor?.emit(MOBILE_LIST, { id: socket.id, device, mobile_list: mobile_list() });
    });
    socket.emit(ESocketEvents.CONNECT_SUCCESS, { device });
    editor?.emit(MOBILE_LIST, { mobile_list: mobile_list() });
  }

  async function introduce(socket: Socket) {
    const host = await get_host();
    // Another editor may have come meanwhile.
    if (socket === editor || !editors.includes(socket))
      socket.emit(MOBILE_LIST, { mobile_list: mobile_list(), ...host });
  }

  function accept_editor(socket: Socket) {
    editor?.emit(FORCE_DISCONNECT);
    editors.push(socket);
    editor = socket;
    for (const event of FROM_EDITOR) {
      socket.on(event, (payload) => {
        if (editor !== socket) return;
        const fields = fields_of(payload);
        phones.get(fields.device)?.emit(event, { ...fields, type: event === FORCE_DISCONNECT ? 'normal' : undefined });
      });
    }
    socket.on('disconnect', () => {
      editors.splice(editors.indexOf(socket), 1);
      if (editor !== socket) return;
      editor = editors.at(-1);
      if (editor) return introduce(editor);
    });
  }

  io.on('connection', async (socket) => {
    const { type } = socket.handshake.query;
    const free_place = Object.values(EMobile).find((device) => !phones.has(device));
    if (type === EClientType.MOBILE && !free_place) return void socket.emit(FORCE_DISCONNECT, { type: 'room_full' });
    // One answer for all that it asks meanwhile: any device in the network may, as often as it likes.
    const answer = ask_together(async () => socket.emit('host', await get_host()));
    socket.on('get_host', answer);
    if (type === EClientType.MOBILE && free_place) return accept_phone(socket, free_place);
    if (type === EClientType.TAVLON) accept_editor(socket);
    await introduce(socket);
  });

  /** Whether one of the two phones is connected by this. */
  return (connection: Connection) => [...phones.values()].some(({ request }) => request.socket === connection);
}
