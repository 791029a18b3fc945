import { StringDecoder } from 'node:string_decoder';
import type { Socket } from 'socket.io';
import { z } from 'zod';
import type { Service } from '../service.ts';
import { only_from_here } from '../socket_limits.ts';
import { type OpenPort, type SerialPorts, system_ports } from './serial_ports.ts';

const VERSION = '1.3.1';
/** A board at the wrong baud rate never ends its line. */
const LONGEST_LINE = 4096;

/** Request -> the event that answers it. These need the boards' tool chains, which are not shipped. */
const REFUSED = {
  'firmware-flash': 'firmware-done',
  'arduino-builder-init': 'arduino-builder-reply',
  'arduino-builder-compile': 'arduino-builder-compile-reply',
};

function split_lines(delimiter: string, on_line: (line: string) => void) {
  const decoder = new StringDecoder();
  let rest = '';
  return (bytes: Buffer) => {
    const lines = (rest + decoder.write(bytes)).split(delimiter);
    rest = (lines.pop() ?? '').slice(-LONGEST_LINE);
    for (const line of lines) on_line(line);
  };
}

/** Serves one page. The ports that it opens are its own, and close when it leaves. */
export function serve_ports(socket: Socket, ports: SerialPorts) {
  const opened = new Map<string, OpenPort>();
  const splitters = new Map<string, (bytes: Buffer) => void>();
  const list = () => ports.list().catch(() => []);
  // An Error would arrive as {}.
  const report = (name: string, error: unknown) =>
    socket.emit('port-error', name, error instanceof Error ? error.message : String(error));

  /** A request about a port, whose name comes first. */
  function on_port<T>(event: string, schema: z.ZodType<T>, handle: (name: string, value: T) => unknown) {
    socket.on(event, async (name: unknown, ...args: unknown[]) => {
      if (typeof name !== 'string') return;
      try {
        await handle(name, schema.parse(args.at(-1)));
      } catch (error) {
        report(name, error);
      }
    });
  }

  on_port('port-open', z.object({ baudRate: z.int().positive() }), async (name, { baudRate }) => {
    // The name is a path: no other file than a listed port is ever opened.
    if (!(await list()).some(({ comName }) => comName === name)) throw new Error('No such port.');
    const port = await ports.open(name, baudRate, {
      data(bytes) {
        socket.emit('port-data', name, bytes);
        splitters.get(name)?.(bytes);
      },
      error: (error) => report(name, error),
      close() {
        opened.delete(name);
        splitters.delete(name);
        socket.emit('port-close', name);
      },
    });
    if (socket.disconnected) return port.close();
    opened.set(name, port);
    socket.emit('port-open', name);
  });
  on_port('port-pipe', z.object({ delimiter: z.string().min(1) }), (name, { delimiter }) =>
    splitters.set(
      name,
      split_lines(delimiter, (line) => socket.emit('parser-data', name, line)),
    ),
  );
  on_port('port-write', z.string().or(z.instanceof(Buffer)), (name, data) => opened.get(name)?.write(data));
  on_port('port-flush', z.unknown(), (name) => opened.get(name)?.flush());
  on_port('port-close', z.unknown(), (name) => opened.get(name)?.close());
  socket.on('port-list', async () => socket.emit('port-list', await list()));
  socket.on('disconnect', () => {
    for (const port of opened.values()) port.close();
  });
}

/** Stands in for the hardware assistant: it opens real serial ports, but neither flashes nor compiles. */
export const hardware_assistant: Service = ({ open_socket }) => {
  open_socket('/socket.io')
    .of('/sp')
    .use(only_from_here)
    .on('connection', (socket) => {
      serve_ports(socket, system_ports);
      socket.on('check-version', () => socket.emit('check-version-reply', VERSION));
      socket.on('check-for-updates', () => socket.emit('update-not-available', { version: VERSION }));
      for (const [request, answer] of Object.entries(REFUSED))
        socket.on(request, () => socket.emit(answer, 'The local services neither flash nor compile.'));
    });
};
