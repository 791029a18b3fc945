import type { PortInfo } from '../assistant/assistant_socket.ts';
import { CommandQueue } from '../devices/command_queue.ts';
import { ask_patiently, HardwareDevice } from '../devices/hardware_device.ts';
import { Replies } from '../devices/replies.ts';

type ElfReply = number | boolean | undefined;

const REPLY_LIMIT = 400;

/** M-code -> the line that switches its module off again. */
const stop_lines: Record<string, (port: number) => string> = {
  M109: (port) => `M109 ${port} 3 0 0 0`,
  M110: (port) => `M109 ${port} 3 0 0 0`,
  M119: (port) => `M119 ${port} 0`,
  M125: (port) => `M125 ${port} 0`,
  M200: (port) => `M200 ${port} 0`,
  M204: (port) => `M204 ${port} 0`,
};

const read_reply = (word: string): ElfReply =>
  word === 'OK' ? undefined : word === 'true' ? true : word === 'false' ? false : Number(word);

/** The Weeemake ELF mini: one line for a command, one for its reply, and one command at a time. */
export class ElfMini extends HardwareDevice {
  readonly hardwareType = 'weeemake_elfmini';
  protected readonly baudRate = 115_200;
  private readonly queue = new CommandQueue();
  private readonly replies = new Replies<string>();
  /** The M-code of the last line sent. */
  private code = '';
  /** Port -> the stop line of the output that is in use there. */
  private readonly pinMapping = new Map<number, string>();

  protected readonly reader = {
    line: (line: string) => {
      const words = line.trim().split(' ');
      // A late reply names its own command, and must not answer the next one.
      const code = /^M\d+$/.test(words[0] ?? '') ? words[0] : this.code;
      if (words[0]) this.replies.give(code ?? '', words.at(-1) ?? '');
    },
  };

  protected async checkingFirmware() {
    const version = await ask_patiently(() => this.sendSync('M5'));
    if (typeof version !== 'number' || Number.isNaN(version)) return undefined;
    return Number.isInteger(version) ? `${version}.0.0` : `${version}.0`;
  }

  protected flash_request({ comName }: PortInfo, firmwareHEX: string): [string, object] {
    return ['arduino', { port: comName, boardModel: 'uno', firmwareHEX }];
  }

  /** Queues an M-code with its arguments, of which the first is the port where there is one. */
  async command(code: string, args: number[], limit = REPLY_LIMIT) {
    this.checkconnectionState();
    const [port = 0] = args;
    return this.queue.push(() => {
      const stop_line = stop_lines[code]?.(port);
      if (stop_line) this.pinMapping.set(port, stop_line);
      return this.sendSync([code, ...args].join(' '), limit);
    });
  }

  /** The board replies when the note is over. */
  buzzer(frequency: number, duration: number) {
    return this.command('M10', [frequency, duration], 2 * duration);
  }

  reset() {
    this.queue.drop();
    for (const [port, line] of [...this.pinMapping].sort(([a], [b]) => a - b)) {
      // A port is forgotten only with its line sent: a second reset drops the lines of the first.
      const stop = () => {
        this.pinMapping.delete(port);
        return this.sendSync(line);
      };
      this.queue.push(stop).catch(() => {});
    }
  }

  protected forget() {
    this.queue.drop();
    this.replies.fail_all('disconnected');
    this.pinMapping.clear();
  }

  private async sendSync(line: string, limit = REPLY_LIMIT) {
    this.port.write_line(line, '\r\n');
    this.code = line.split(' ')[0] ?? '';
    return read_reply(await this.replies.wait(this.code, limit));
  }
}
