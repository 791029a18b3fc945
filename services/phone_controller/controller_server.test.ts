import { io, type Socket } from 'socket.io-client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { create_controller_server } from './controller_server.ts';
import { find_local_ip, find_wifi_name } from './host_data.ts';

const EDITOR_ORIGIN = 'app://editor';

vi.mock('./host_data.ts', () => ({
  find_local_ip: vi.fn(async () => '10.0.0.2'),
  find_wifi_name: vi.fn(async () => 'School'),
}));

function create(port = 0) {
  const server = create_controller_server({ port, pages: [], editor_origins: [EDITOR_ORIGIN] });
  onTestFinished(server.close);
  return server;
}

type Client = { socket: Socket; heard: [event: string, payload?: unknown][] };

async function start() {
  const { port } = await create().init_mobile_server_socket();
  /** Resolves once the server has said its first word, or has refused. */
  return async (type: string, extraHeaders: Record<string, string> = {}): Promise<Client> => {
    const options = { query: { type }, transports: ['websocket'], reconnection: false, forceNew: true, extraHeaders };
    const socket = io(`ws://127.0.0.1:${port}`, options);
    onTestFinished(() => void socket.close());
    const heard: Client['heard'] = [];
    socket.onAny((event, payload) => heard.push([event, payload]));
    socket.on('connect_error', () => heard.push(['connect_error']));
    await expect.poll(() => heard.length).toBeGreaterThan(0);
    return { socket, heard };
  };
}

const hears = ({ heard }: Client, event: string, payload?: unknown) =>
  expect.poll(() => heard.at(-1)).toEqual([event, payload]);

test('two phones take the free places, and a third is turned away', async () => {
  const connect = await start();
  const [first, second, third] = [await connect('mobile'), await connect('mobile'), await connect('mobile')];
  await hears(first, 'connect_success', { device: 'mobile_1' });
  await hears(second, 'connect_success', { device: 'mobile_2' });
  await hears(third, 'force_disconnect', { type: 'room_full' });

  const editor = await connect('tavlon');
  const [mobile_1, mobile_2] = [first.socket.id, second.socket.id];
  expect(editor.heard).toMatchObject([['mobile_list', { mobile_list: { mobile_1, mobile_2 }, wifi: 'School' }]]);
  first.socket.close();
  await hears(editor, 'mobile_list', { id: mobile_1, device: 'mobile_1', mobile_list: { mobile_2 } });
  await hears(await connect('mobile'), 'connect_success', { device: 'mobile_1' });
});

test('a phone speaks for itself only, and only the newest editor commands until it closes', async () => {
  const connect = await start();
  const old_editor = await connect('tavlon');
  const [first, second] = [await connect('mobile'), await connect('mobile')];
  const editor = await connect('tavlon', { origin: EDITOR_ORIGIN });
  await hears(old_editor, 'force_disconnect');

  for (const { socket } of [old_editor, second]) socket.emit('vibrate', { device: 'mobile_1' }).emit('get_host');
  await hears(old_editor, 'host', expect.anything());
  second.socket.emit('rocker', { value: { x: 1, y: 2 }, device: 'mobile_1' });
  await hears(editor, 'mobile2_rocker', { value: { x: 1, y: 2 }, device: 'mobile_2' });
  editor.socket.emit('force_disconnect', { device: 'mobile_1' });
  await hears(first, 'force_disconnect', { device: 'mobile_1', type: 'normal' });
  expect(first.heard.map(([event]) => event)).not.toContain('vibrate');

  editor.socket.close();
  const [mobile_1, mobile_2] = [first.socket.id, second.socket.id];
  await hears(
    old_editor,
    'mobile_list',
    expect.objectContaining({ mobile_list: { mobile_1, mobile_2 }, wifi: 'School' }),
  );
  old_editor.socket.emit('vibrate', { device: 'mobile_2' });
  await hears(second, 'vibrate', { device: 'mobile_2' });
});

test('whoever asks again after joining a network is told the address at once', async () => {
  const editor = await (await start())('tavlon');
  const heard = () => editor.heard.flatMap(([event, host]) => (event === 'host' ? (host as { ip: string }).ip : []));
  vi.mocked(find_local_ip).mockResolvedValueOnce('');
  for (const addresses of [[''], ['', '10.0.0.2']]) {
    editor.socket.emit('get_host');
    await expect.poll(heard).toEqual(addresses);
  }
});

test('whoever joins a network while its name is looked up is told the address', async () => {
  let ip = '';
  vi.mocked(find_local_ip).mockImplementationOnce(async () => ip);
  vi.mocked(find_wifi_name).mockImplementationOnce(async () => {
    ip = '10.0.0.2';
    return 'School';
  });
  await hears(await (await start())('tavlon'), 'mobile_list', expect.objectContaining({ ip: '10.0.0.2' }));
});

test('devices that ask over and over where the server is share one look-up, and get one answer each', async () => {
  const connect = await start();
  const [editor, first, second] = [await connect('tavlon'), await connect('mobile'), await connect('mobile')];
  let find = (_ip: string) => {};
  const look_up = vi.mocked(find_local_ip).mockClear();
  look_up.mockReturnValueOnce(new Promise((found) => (find = found)));
  for (const { socket } of [first, second]) {
    for (let asked = 0; asked < 100; asked++) socket.emit('get_host');
    socket.emit('shake');
  }
  await expect.poll(() => editor.heard.filter(([event]) => event === 'shake').length).toBe(2);
  find('10.0.0.3');
  for (const phone of [first, second]) {
    await hears(phone, 'host', expect.objectContaining({ ip: '10.0.0.3' }));
    expect(phone.heard.filter(([event]) => event === 'host')).toHaveLength(1);
  }
  expect(look_up).toHaveBeenCalledOnce();
});

test.each<[type: string, headers: Record<string, string>]>([
  ['tavlon', { origin: 'https://games.example' }],
  ['tavlon', { origin: 'null' }],
  ['tavlon', { host: 'games.example' }],
  ['tavlon', { host: '10.0.0.2:11222', origin: 'http://10.0.0.2:11222' }],
  ['mobile', { origin: 'https://games.example' }],
  ['mobile', { host: 'games.example:11222', origin: 'http://games.example:11222' }],
  ['', { origin: 'http://10.0.0.3' }],
])('a foreign page that connects as "%s" with %o hears nothing and takes no place', async (type, headers) => {
  const connect = await start();
  const editor = await connect('tavlon');
  expect((await connect(type, headers)).heard).toEqual([['connect_error']]);
  const phone = await connect('mobile', { host: '10.0.0.2:11222', origin: 'http://10.0.0.2:11222' });
  phone.socket.emit('shake');
  await hears(editor, 'shake', { device: 'mobile_1' });
});

test('odd payloads count as empty, and a huge one costs its sender the connection', async () => {
  const connect = await start();
  const [editor, phone] = [await connect('tavlon'), await connect('mobile')];
  for (const payload of [null, '__proto__', [1], { device: '__proto__' }]) editor.socket.emit('vibrate', payload);
  for (const payload of [null, '__proto__', [1]]) phone.socket.emit('slide', payload);
  const slides = () => editor.heard.filter(([event]) => event === 'slide');
  await expect.poll(slides).toEqual(Array(3).fill(['slide', { device: 'mobile_1' }]));
  phone.socket.emit('slide', { value: 'x'.repeat(1e6) });
  await hears(editor, 'mobile_list', expect.objectContaining({ device: 'mobile_1', mobile_list: {} }));
  expect(slides()).toHaveLength(3);
  expect(editor.socket.connected).toBe(true);
});

test('a phone that sends thousands of messages at once keeps the other waiting for none of them', async () => {
  const connect = await start();
  const [editor, busy, honest] = [await connect('tavlon'), await connect('mobile'), await connect('mobile')];
  for (let sent = 0; sent < 5000; sent++) busy.socket.emit('slide');
  const slides = () => editor.heard.filter(([event]) => event === 'slide').length;
  await new Promise((heard) => editor.socket.once('slide', heard));
  honest.socket.emit('shake');
  await new Promise((heard) => editor.socket.once('shake', heard));
  expect(slides()).toBeLessThan(5000);
});

test('a look-up that fails costs whoever asked the connection, and nobody else', async () => {
  const connect = await start();
  const [editor, phone] = [await connect('tavlon'), await connect('mobile')];
  vi.mocked(find_local_ip).mockRejectedValueOnce(new Error('Too many open files.'));
  phone.socket.emit('get_host');
  await hears(editor, 'mobile_list', expect.objectContaining({ device: 'mobile_1', mobile_list: {} }));
  editor.socket.emit('get_host');
  await hears(editor, 'host', expect.objectContaining({ ip: '10.0.0.2' }));
});

test('a second person on the computer has a server of their own, to which their QR code leads', async () => {
  const first = await create().init_mobile_server_socket();
  const second = await create(Number(first.port)).init_mobile_server_socket();
  expect(second).toEqual({ is_success: true, port: expect.any(String) });
  expect(second.port).not.toBe(first.port);
  const editor = io(`ws://127.0.0.1:${second.port}`, { query: { type: 'tavlon' }, transports: ['websocket'] });
  onTestFinished(() => void editor.close());
  expect(await new Promise((told) => editor.on('mobile_list', told))).toMatchObject({ port: second.port });
});
