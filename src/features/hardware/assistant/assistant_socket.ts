/** The link to the hardware assistant, the program that owns the computer's serial ports. */
import { io, type Socket } from 'socket.io-client';

export type PortInfo = { comName: string; productId?: string; vendorId?: string; serialNumber?: string };

type FromAssistant = {
  connect(): void;
  connect_error(error: Error): void;
  disconnect(): void;
  'check-version-reply'(version: string): void;
  'update-available'(description: unknown): void;
  'update-not-available'(description: unknown): void;
  'update-progress'(progress: { percent: number }): void;
  'update-downloaded'(): void;
  'port-list'(ports: PortInfo[]): void;
  'port-open'(name: string): void;
  'port-close'(name: string): void;
  'port-error'(name: string, error: unknown): void;
  'port-data'(name: string, data: ArrayBuffer | string): void;
  'parser-data'(name: string, line: string): void;
  'firmware-done'(error?: unknown): void;
  'arduino-builder-reply'(error?: unknown): void;
  'arduino-builder-compile-reply'(error?: unknown): void;
  'arduino-builder-debug'(stage: string, data: string | { percent: number }): void;
};

export type SerialPortSocket = Socket;

/** In ms. */
const CONNECT_LIMIT = 2000;
/** For opening a port and for flashing. */
export const TIMEOUT = 100_000;

/** Logs what passes between the page and the boards while support has set this switch in the browser's console. */
const log =
  (direction: 'sent' | 'received') =>
  (event: string, ...args: unknown[]) => {
    if (Reflect.get(globalThis, 'VELMORA_HARDWARE_DEBUG')) console.log(`hardware ${direction}:`, event, ...args);
  };

export const open_socket = (address: string, reconnection = true): SerialPortSocket =>
  io(address, { forceNew: true, transports: ['websocket'], reconnection, reconnectionDelayMax: 1000 })
    .onAny(log('received'))
    .onAnyOutgoing(log('sent'));

/** Adds listeners to the socket; the result removes them. */
export function listen(sps: SerialPortSocket, listeners: Partial<FromAssistant>) {
  const entries = Object.entries(listeners);
  for (const [event, listener] of entries) sps.on(event, listener);
  return () => {
    for (const [event, listener] of entries) sps.off(event, listener);
  };
}

type Exchange<T> = (resolve: (value: T) => void, reject: (error: unknown) => void) => Partial<FromAssistant>;

/** Listens until the exchange settles. It fails with "timeout" after `limit` ms, and with "offline" with the link. */
export function wait_on<T = void>(sps: SerialPortSocket, limit: number, exchange: Exchange<T>) {
  let [timer, stop] = [undefined as ReturnType<typeof setTimeout> | undefined, () => {}];
  return new Promise<T>((resolve, reject) => {
    if (Number.isFinite(limit)) timer = setTimeout(() => reject(new Error('timeout')), limit);
    const fail = (error: unknown) => reject(to_error(error));
    stop = listen(sps, { disconnect: () => fail('offline'), ...exchange(resolve, fail) });
  }).finally(() => {
    clearTimeout(timer);
    stop();
  });
}

/** The assistant sends its errors as texts or as records. */
const to_error = (error: unknown) =>
  error instanceof Error ? error : new Error(typeof error === 'string' ? error : JSON.stringify(error));

/** Sends a request and waits for its answer. Nothing is kept to be sent later: the port would be closed by then. */
export async function ask<T = void>(
  sps: SerialPortSocket,
  request: [event: string, ...args: unknown[]],
  limit: number,
  exchange: Exchange<T>,
) {
  if (!sps.connected) throw new Error('offline');
  const answer = wait_on(sps, limit, exchange);
  sps.emit(...request);
  return answer;
}

/** Fails with "offline" unless the link is up, or comes up soon. */
export async function when_online(sps: SerialPortSocket) {
  if (sps.connected) return;
  await wait_on(sps, CONNECT_LIMIT, (connect, reject) => ({
    connect,
    connect_error: (error) => sps.io.reconnection() || reject(error),
  })).catch(() => Promise.reject(new Error('offline')));
}

export const listPorts = (sps: SerialPortSocket) =>
  ask<PortInfo[]>(sps, ['port-list'], 10_000, (resolve) => ({ 'port-list': resolve }));
