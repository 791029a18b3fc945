import { system_ports } from './hardware_assistant/serial_ports.ts';
import { create_controller_server } from './phone_controller/controller_server.ts';
import type { Service } from './service.ts';
import { only_from_here } from './socket_limits.ts';

const SCAN_INTERVAL = 1000;

/** Does for the editor in a browser what a page may not do itself. */
export const link_service: Service = ({ open_socket, controller, on_close }) => {
  const controller_server = create_controller_server(controller);
  on_close(controller_server.close);

  const io = open_socket('/link').use(only_from_here);
  io.on('connection', (socket) => {
    let scan: NodeJS.Timeout | undefined;
    const stop_scan = () => clearInterval(scan);
    function start_scan() {
      stop_scan();
      scan = setInterval(async () => {
        const ports = await system_ports.list().catch(() => []);
        socket.emit(
          'SERIALPORT_LIST',
          ports.map(({ comName }) => ({ path: comName })),
        );
      }, SCAN_INTERVAL);
    }
    socket.on('disconnect', stop_scan);

    const methods = new Map<string, () => unknown>([
      ['controller.init_server_socket', controller_server.init_mobile_server_socket],
      ['serialport.enableScan', start_scan],
      ['serialport.disableScan', stop_scan],
    ]);
    socket.on('call', async (path: unknown, _args: unknown, answer: unknown) => {
      if (!Array.isArray(path) || typeof answer !== 'function') return;
      const method = methods.get(path.filter((word) => typeof word === 'string').join('.'));
      answer(method ? { result: await method() } : { error: 'No such method.' });
    });
  });
};
