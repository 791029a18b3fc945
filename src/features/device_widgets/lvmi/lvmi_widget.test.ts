/*
 * These tests run LvmiWidget against a real HTTP and Socket.IO server on the loopback interface;
 * only the configuration, the page opener, the pause between polls and some browser globals are
 * replaced. Each test calls set_up, connects the widget itself, and then drives it from both ends:
 * run calls an operation as a block would, and report sends what a device would. What the widget
 * sent is read from service.requests, what it told the editor from events. lvmi_lists is shared by
 * the whole module, so the clean-up disconnects the widget, which empties it.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Server } from 'socket.io';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { WidgetEvent } from '../widget_info.ts';
import { ServiceUnreachable } from './authorization.ts';
import { LvmiModel, lvmi_lists } from './lvmi_devices.ts';
import { LvmiWidget } from './lvmi_widget.ts';

/**
 * Vitest moves vi.mock above the imports, so whatever the factories return has to be hoisted too.
 * set_up later writes the server's port into this same config object.
 */
const { config, open_url } = vi.hoisted(() => ({
  config: { env: 'production', lvmi_service_host: '', lvmi_authorization: 'https://vendor.example', lvmi_appid: 'app' },
  open_url: vi.fn(),
}));
vi.mock('#app/config/client_config.ts', () => ({ get_client_config: () => config }));
vi.mock('#app/utils/navigation.ts', () => ({ open_url }));
// Yields one turn of the event loop instead of waiting, so that polling is quick but socket
// traffic still gets through.
vi.mock('#app/utils/sleep.ts', () => ({ sleep: () => new Promise(setImmediate) }));

const devices = [
  { did: 'switch', deviceName: 'Bell', model: LvmiModel.ButtonT1 },
  { did: 'cube', deviceName: 'Dice', model: LvmiModel.CubeT1Pro },
  { did: 'eye', deviceName: 'Hall', model: LvmiModel.BodySensor },
  { did: 'second eye', deviceName: 'Kitchen', model: LvmiModel.BodySensor },
];

/** A stand-in for the smart-home service, and a widget that has not connected yet. */
async function set_up() {
  // Starts out authorized: the server below accepts the token "good" and answers any other with
  // code 401.
  const storage = new Map([['lvmi-token', 'good']]);
  vi.stubGlobal('window', {});
  vi.stubGlobal('location', { origin: 'https://editor.example' });
  // Map methods need their map as `this`, hence the binding.
  vi.stubGlobal('localStorage', { getItem: storage.get.bind(storage), setItem: storage.set.bind(storage) });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  open_url.mockReset();

  // Takes the plain HTTP requests; those under /interact go to Socket.IO. The verdict is in the
  // body's code, while the HTTP status stays 200.
  const server = createServer(({ headers }, response) =>
    response.end(JSON.stringify({ code: headers['lvmi-authorization'] === 'good' ? 200 : 401 })),
  );
  const io = new Server(server, { path: '/interact' });
  const service = { requests: [] as [event: string, parameters: unknown][], cuts_next_read: false };
  io.on('connection', (socket) =>
    socket.onAny((event, { session_id, lvmi_param }) => {
      service.requests.push([event, lvmi_param]);
      const is_read = event === 'list_resource_value';
      if (is_read && service.cuts_next_read) {
        service.cuts_next_read = false;
        // Closing the underlying connection looks like a lost network to the client, which then
        // reconnects by itself. After a socket.disconnect() from the server it would not.
        return socket.conn.close();
      }
      const result = is_read ? [{ value: '2345' }] : { data: event === 'list_device_info' ? devices : [] };
      socket.emit(`${event}_ack`, { code: 1, session_id, data: JSON.stringify({ result }) });
    }),
  );
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  config.lvmi_service_host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const events: WidgetEvent[] = [];
  const widget = new LvmiWidget((event) => events.push(event));
  onTestFinished(async () => {
    await widget.disconnect();
    await io.close();
  });
  const run = async (key: string, args: Record<string, unknown>) => widget.operations[key]?.(args);
  async function report(subjectId: string, resourceId: string, value: number, time = Date.now()) {
    const lvmi_message = JSON.stringify({ msgType: 'resource_report', data: [{ subjectId, resourceId, value, time }] });
    // The first message cannot be parsed and must be skipped without harm to the second, whose
    // content is JSON within JSON.
    io.emit('resource_device_relay', { data: 'no JSON' });
    io.emit('resource_device_relay', { data: JSON.stringify({ lvmi_message }) });
    // Its answer comes after the report.
    await run('sceneRun', { id: 'any' });
  }
  return { widget, run, report, events, service, storage, io };
}

// Each case holds an operation, its input, the resource written and the value expected there. Out
// of range, 5 becomes 10 and "250" becomes 100. The colour #00ff00 is 65,280, and with 100 in the
// byte above it 100 × 16,777,216 + 65,280 = 1,677,786,880.
test('the night light gets values within its range, and nothing without a chosen device', async () => {
  const { widget, run, service } = await set_up();
  await widget.connect();
  expect(lvmi_lists.devices).toEqual(devices);
  const cases = [
    ['m1sSetBrightness', 5, '14.7.1006', 10],
    ['m1sSetBrightness', '250', '14.7.1006', 100],
    ['m1sSetColor', '#00ff00', '14.7.85', 1_677_786_880],
    ['m1sLightSetStatus', '1', '14.7.111', '1'],
  ] as const;
  // Drops what connecting has sent, so that only the writes are compared.
  service.requests.length = 0;
  // Every case runs for "?", which means no choice, and for "hub": eight calls, of which four may
  // reach the service.
  await Promise.all(cases.flatMap(([key, value]) => ['?', 'hub'].map((did) => run(key, { did, value }))));
  expect(service.requests).toEqual(
    cases.map(([, , resource_id, value]) => [
      'write_resource_device',
      [{ subject_id: 'hub', resources: [{ resource_id, value }] }],
    ]),
  );
});

test('reports start the event blocks of their model, and a press answers one check', async () => {
  const { widget, run, report, events } = await set_up();
  await widget.connect();
  // Button and cube share this resource, so the model decides which block starts. "stranger" is in
  // no device list and starts none.
  for (const did of ['switch', 'cube', 'stranger']) await report(did, '13.1.85', 1);
  // This resource belongs to one kind of block only, so even an unlisted device is heard, and the
  // status is the resource instead of the value.
  await report('sticker', '13.3.85', 1);
  expect(events).toEqual([
    { type: 'buttonWhen', did: 'switch', status: '1' },
    { type: 'cubeWhen', did: 'cube', status: '1' },
    { type: 'dongJingTieWhen', did: 'sticker', status: '13.3.85' },
  ]);
  const is_pressed = () => run('buttonIs', { did: 'switch', status: '1' });
  expect([await is_pressed(), await is_pressed()]).toEqual([true, false]);

  // Before the first report neither status is true: unknown is not the same as nobody.
  const someone_and_nobody = () => Promise.all(['1', '0'].map((status) => run('bodySensorIs', { did: 'eye', status })));
  expect(await someone_and_nobody()).toEqual([false, false]);
  await report('eye', '3.1.85', 1);
  expect(await someone_and_nobody()).toEqual([true, false]);
  // A report that is already 61 seconds old counts as nobody there.
  await report('eye', '3.1.85', 1, Date.now() - 61_000);
  expect(await someone_and_nobody()).toEqual([false, true]);
});

test('a minute after its last report, each body sensor says that nobody is there', async () => {
  const { widget, report, events } = await set_up();
  await widget.connect();
  // Faked only after connecting, and only these two, so that the real socket traffic goes on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const empty_rooms = () => events.filter(({ status }) => status === '0').map(({ did }) => did);
  // The sensors report at 0 and 30 seconds, so their turns come at 60 and 90. With one timer for
  // both, the second report would cancel the first sensor's.
  for (const did of ['eye', 'second eye']) {
    await report(did, '3.1.85', 1);
    vi.advanceTimersByTime(30_000);
  }
  expect(empty_rooms()).toEqual(['eye']);
  vi.advanceTimersByTime(30_000);
  expect(empty_rooms()).toEqual(['eye', 'second eye']);
});

test('a connection cut during a read lets the script go on, and the next read works', async () => {
  const { widget, run, service } = await set_up();
  await widget.connect();
  service.cuts_next_read = true;
  expect(await run('lightSensorGet', { did: 'light' })).toBe(-1);
  // Polls because reads keep failing until the socket has reconnected.
  await expect.poll(() => run('lightSensorGet', { did: 'light' })).toBe('2345');
  expect(await run('tempHumiSensorGet', { did: 'climate', resourceId: '0.1.85' })).toBe('23.45');
});

test('a cancelled authorization is asked for again, but not while the service is away', async () => {
  const { widget, storage, io } = await set_up();
  // Forgets the token that set_up has stored, so connecting has to open the vendor's page.
  await widget.disconnect();
  open_url.mockImplementation(() => storage.set('lvmi-token', 'good'));
  await widget.connect();
  expect(open_url).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('client_id=app&response_type=code'));

  await widget.disconnect();
  await io.close();
  await expect(widget.connect()).rejects.toThrow(ServiceUnreachable);
  expect(open_url).toHaveBeenCalledOnce();
});

test('whoever has closed the vendor’s page gets it again with the next attempt', async () => {
  const { widget, storage } = await set_up();
  await widget.disconnect();
  let second: Promise<void> | undefined;
  open_url
    .mockImplementation(() => storage.set('lvmi-token', 'good'))
    .mockImplementationOnce(() => {
      // The first page grants nothing, as if it had been closed. The second attempt starts while
      // the first still waits, and the token it brings lets both finish.
      second = widget.connect();
    });
  await widget.connect();
  await second;
  expect(open_url).toHaveBeenCalledTimes(2);
});
