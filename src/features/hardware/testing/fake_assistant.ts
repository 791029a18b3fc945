/*
 * Plays the assistant's socket with two emitters: what the page emits arrives in `requests`, and
 * answers go out through `to_page`, where the page's listeners sit. Port requests are answered or
 * handed to the simulated board, whose bytes come back both raw and as text. `connected` puts a
 * driver on such a socket and waits until it is connected.
 */
import { EventEmitter } from 'eventemitter3';
import type { SerialPortSocket } from '../assistant/assistant_socket.ts';
import type { HardwareDevice } from '../devices/hardware_device.ts';
import type { SimulatedBoard } from './simulated_boards.ts';

export const PORT = { comName: 'COM3', productId: '7523', serialNumber: '9900' };

/** An assistant in memory with one board, for tests that hold the clock. Each message takes a millisecond. */
export function fake_assistant(board?: SimulatedBoard) {
  const to_page = new EventEmitter();
  /** What the page has sent. */
  const requests = new EventEmitter();
  const tell = (event: string, ...args: unknown[]) => void setTimeout(() => to_page.emit(event, ...args), 1);
  const socket = {
    connected: true,
    on: (event: string, listener: () => void) => to_page.on(event, listener),
    off: (event: string, listener: () => void) => to_page.off(event, listener),
    emit: (event: string, ...args: unknown[]) => requests.emit(event, ...args),
  };
  requests.on('port-open', (name) => {
    tell('port-open', name);
    const say = (bytes: Uint8Array) => {
      tell('port-data', name, bytes.buffer);
      tell('parser-data', name, new TextDecoder().decode(bytes).replace(/\r\n$/, ''));
    };
    // Started after the answer to the opening has been scheduled: timers of equal delay fire in
    // order, so the page hears of the open port before the board's first bytes.
    board?.start(say);
  });
  requests.on('port-write', (_name, data) => board?.hear(data));
  requests.on('port-close', (name) => tell('port-close', name));
  return {
    sps: socket as unknown as SerialPortSocket,
    requests,
    tell,
    unplug: () => tell('port-close', PORT.comName),
    quit() {
      socket.connected = false;
      // Sent at once, without the millisecond, and after `connected` has become false, so
      // listeners already find the socket offline.
      to_page.emit('disconnect');
    },
  };
}

/** A driver that is connected to the board, which has forgotten the handshake. */
export async function connected<Device extends HardwareDevice>(
  board: SimulatedBoard,
  create: (sps: SerialPortSocket) => Device,
) {
  const assistant = fake_assistant(board);
  const device = create(assistant.sps);
  await device.connect(PORT.comName);
  board.heard.length = 0;
  return { device, assistant };
}
