import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { Server } from 'socket.io';
import type { SimulatedBoard } from '#features/hardware/testing/simulated_boards.ts';
import { serve_ports } from '../../../services/hardware_assistant/hardware_assistant.ts';
import type { SerialPorts } from '../../../services/hardware_assistant/serial_ports.ts';

export const PORT_NAME = 'COM3';

/** The local services' assistant, with a simulated board at its one USB port. */
export async function start_test_assistant(board: SimulatedBoard) {
  /** Without a version it hangs: it is there, and never answers. */
  const state = { is_running: true, version: '1.3.1', is_plugged_in: true, is_busy: false, is_open: false };
  let close_port = () => {};
  const ports: SerialPorts = {
    list: async () => [
      { comName: 'COM1' },
      ...(state.is_plugged_in ? [{ comName: PORT_NAME, productId: '7523' }] : []),
    ],
    async open(_name, _baud_rate, { data, close }) {
      if (state.is_busy || state.is_open) throw new Error('Error Resource busy, cannot open');
      state.is_open = true;
      close_port = () => {
        state.is_open = false;
        close();
      };
      setImmediate(() => board.start((bytes) => state.is_open && data(Buffer.from(bytes))));
      return { write: (sent) => board.hear(sent), flush() {}, close: close_port };
    },
  };
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const io = new Server(server, { allowRequest: (_request, answer) => answer(null, state.is_running) });
  io.of('/sp').on('connection', (socket) => {
    serve_ports(socket, ports);
    socket.on('check-version', () => state.version && socket.emit('check-version-reply', state.version));
  });
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/sp`;
  return {
    url,
    state,
    unplug: () => close_port(),
    /** Before the page is loaded. */
    serve: (page: Page) =>
      page.route('**/client_config.json*', async (route) =>
        route.fulfill({
          json: { ...(await (await route.fetch()).json()), hardware_assistant: url, uses_local_services: undefined },
        }),
      ),
    [Symbol.asyncDispose]: () => io.close(),
  };
}
