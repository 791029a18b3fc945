/** Nothing in the editor calls this. The boards that users can choose are in `hardware_device_table.ts`. */
import { EventEmitter } from 'eventemitter3';
import type { SerialPortSocket } from '../assistant/assistant_socket.ts';
import { SerialPort } from '../assistant/serial_port.ts';

type Events = {
  'VX-VER': [port_name: string, version: string];
  'VX-MSG': [message: string];
  'VX-VAR': [name: string, value: string];
};

/** Any number of boards with the generic firmware, which exchange messages and variables as lines of text. */
export class NormalHardware extends EventEmitter<Events> {
  private readonly sps: SerialPortSocket;
  /**
   * Holds a port from the moment it has opened until it closes, so a write goes only to these.
   */
  private readonly portList = new Set<SerialPort>();

  constructor(sps: SerialPortSocket) {
    super();
    this.sps = sps;
  }

  /**
   * Can be called once for each board. When opening fails, the error goes to the caller and the
   * port is never added; a close callback for it then deletes nothing, which does no harm.
   */
  async connect(port_name: string, baudRate: number) {
    const port: SerialPort = new SerialPort(this.sps, port_name, {
      line: (line) => this.read_line(port_name, line),
      close: () => this.portList.delete(port),
    });
    await port.open(baudRate);
    this.portList.add(port);
  }

  boardcastMSG(message: string) {
    this.write(`VXV1@${message}`);
  }

  updateVariable(name: string, value: string | number) {
    // `read_line` splits this form at the first "@", so a name with an "@" in it would be cut
    // there: "a@b" with 1 would read as name "a" and value "b@1".
    this.write(`VXV2@${name}@${value}`);
  }

  async destroy() {
    // The listeners go first, so a line that still arrives while the ports are closing reaches
    // nobody.
    this.removeAllListeners();
    await Promise.all([...this.portList].map((port) => port.close()));
  }

  private write(line: string) {
    // With no open port the line is dropped without an error.
    for (const port of this.portList) port.write_line(line, '\n');
  }

  private read_line(port_name: string, line: string) {
    const [prefix, rest] = [line.slice(0, 5), line.slice(5)];
    // The lazy first group ends the name at the first "@", and the value needs at least one
    // character. Without a match, `value` stays undefined and no variable event follows.
    const [, name = '', value] = rest.match(/^(.*?)@(.+)$/) ?? [];
    if (prefix === 'VXV0@') this.emit('VX-VER', port_name, rest);
    if (prefix === 'VXV1@') this.emit('VX-MSG', rest);
    if (prefix === 'VXV2@' && value) this.emit('VX-VAR', name, value);
  }
}
