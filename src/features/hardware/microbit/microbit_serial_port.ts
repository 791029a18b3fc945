import type { PortInfo } from '../assistant/assistant_socket.ts';
import { CommandQueue } from '../devices/command_queue.ts';
import { ask_patiently, HardwareDevice } from '../devices/hardware_device.ts';
import { Replies } from '../devices/replies.ts';

const FIRMWARE_VERSION = '1.1.0';
const REPLY_LIMIT = 2000;
const LAST_ID = 99;
const EVENTS = ['button_p', 'button_r', 'gesture'] as const;

export const microbit_flash_request = ({ comName, serialNumber }: PortInfo, firmware: string): [string, object] => [
  'microbit',
  { firmware, serialNumber, portName: comName },
];

/** A micro:bit with the command firmware. Commands are numbered, and each reply names its number. */
export class MicrobitSerialPort extends HardwareDevice {
  readonly hardwareType = 'microbit_serialport';
  protected readonly baudRate = 115_200;
  private readonly queue = new CommandQueue();
  private readonly replies = new Replies<string[]>();
  private msg_id = 1;

  protected readonly reader = {
    line: (line: string) => {
      const [id = '', code, ...values] = line.trim().split(' ');
      if (code !== 'M00') return this.replies.give(id.replace('#', ''), values);
      const event = EVENTS.find((name) => name === values[0]);
      if (event) this.emit(event, values[1] ?? '');
    },
  };

  protected async checkingFirmware() {
    const [version] = await ask_patiently(() => this.send_msg('M01'));
    if (version !== FIRMWARE_VERSION) throw new Error('wrong firmware version');
    return version;
  }

  protected readonly flash_request = microbit_flash_request;

  /** Sends the commands when it is their turn, with no others between them. Gives the values of the last reply. */
  async send_and_wait(commands: string[], limit = REPLY_LIMIT) {
    this.checkconnectionState();
    return this.queue.push(async () => {
      let values: string[] = [];
      for (const command of commands) values = await this.send_msg(command, limit);
      return values;
    });
  }

  /** The board replies once its compass is calibrated, which may take the user any time. */
  async testCompass(limit = Number.POSITIVE_INFINITY) {
    await this.send_msg('M98', limit);
  }

  reset() {
    this.queue.drop();
    this.send_and_wait(['M54', 'M53 255']).catch(() => {});
  }

  protected forget() {
    this.queue.drop();
    this.replies.fail_all('disconnected');
  }

  private async send_msg(command: string, limit = REPLY_LIMIT) {
    this.msg_id = (this.msg_id % LAST_ID) + 1;
    this.port.write_line(`${this.msg_id} ${command}`, '\n');
    return this.replies.wait(String(this.msg_id), limit);
  }
}
