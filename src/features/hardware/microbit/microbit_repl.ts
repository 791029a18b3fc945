/** Nothing in the editor calls this. Its blocks drive a micro:bit with `microbit_serial_port.ts`. */
import type { PortInfo } from '../assistant/assistant_socket.ts';
import { CommandQueue } from '../devices/command_queue.ts';
import { fetchFirmwareHexData, fetchFirmwareInfo } from '../devices/firmware.ts';
import { HardwareDevice } from '../devices/hardware_device.ts';
import { Replies } from '../devices/replies.ts';
import { microbit_flash_request } from './microbit_serial_port.ts';
import { getHexFile } from './script_hex.ts';

const [ENTER_RAW_REPL, INTERRUPT, RUN] = ['\x01', '\x03', '\x04'];
const END_MARKER = '====end====';
const ACCEPTED = '>OK';

/** In ms. */
const BANNER_LIMIT = 5000;
const ACCEPT_LIMIT = 3000;
const STORE_LIMIT = 4000;
const INTERRUPT_LIMIT = 1000;

const python_text = (text: string) =>
  `'${text.replace(/[\\']/g, '\\$&').replaceAll('\r', '\\r').replaceAll('\n', '\\n')}'`;

/** A micro:bit with MicroPython, driven through its raw REPL. What a script prints comes as "data". */
export class MicrobitRepl extends HardwareDevice {
  readonly hardwareType = 'microbit_repl';
  protected readonly baudRate = 115_200;
  private readonly queue = new CommandQueue();
  private readonly replies = new Replies<string>();
  protected readonly reader = { line: (line: string) => this.read_line(line) };

  protected async checkingFirmware() {
    this.port.write(INTERRUPT + ENTER_RAW_REPL);
    await this.replies.wait('banner', BANNER_LIMIT);
    const version = this.replies.wait('version', ACCEPT_LIMIT).catch(() => undefined);
    await this.run('import os\nprint("Version:", os.uname().version)', ACCEPT_LIMIT);
    return version;
  }

  protected flash_request(port: PortInfo, hex: string) {
    return microbit_flash_request(port, getHexFile(hex, ''));
  }

  /** Ends with the script; fails with "failed" when that raises an error. */
  async executeScript(script: string) {
    this.checkconnectionState();
    await this.run(script, ACCEPT_LIMIT);
  }

  /** Stores the script as a file on the board. */
  async putScript(script: string, name = 'velmora') {
    this.checkconnectionState();
    const writes = script.split('\n').map((line) => `f(${python_text(`${line}\n`)})`);
    const lines = [`fd = open(${python_text(`${name}.py`)}, 'w')`, 'f = fd.write', ...writes, 'fd.close()'];
    await this.run(lines.join('\n'), STORE_LIMIT);
  }

  async stopScript() {
    this.checkconnectionState();
    this.port.write(INTERRUPT);
    await this.replies.wait('interrupted', INTERRUPT_LIMIT);
  }

  /** Flashes MicroPython with a script that runs whenever the board starts. */
  async installScript(port: PortInfo, configURL: string, script: string) {
    const info = await fetchFirmwareInfo(configURL, this.hardwareType);
    const firmware = info && (await fetchFirmwareHexData(configURL, info));
    if (!firmware) throw new Error('network');
    await this.installFirmware(port, getHexFile(firmware, script));
  }

  /** A script on the board is not the editor's run. */
  reset() {}

  protected forget() {
    this.queue.drop();
    this.replies.fail_all('disconnected');
  }

  private run(script: string, limit: number) {
    // Other control characters than those of a text's layout would be commands to the REPL.
    const text = script.replace(/[^\P{Cc}\t\r\n]/gu, ' ');
    return this.queue.push(async () => {
      this.port.write(`print()\n${text}\nprint("${END_MARKER}")${RUN}`);
      const ended = this.replies.wait('end', Number.POSITIVE_INFINITY);
      const [, outcome] = await Promise.all([this.replies.wait('accepted', limit), ended]);
      if (outcome) throw new Error(outcome);
    });
  }

  private read_line(line: string) {
    const { replies } = this;
    if (line.includes(ACCEPTED)) replies.give('accepted', '');
    if (line.includes('Version: ')) replies.give('version', line.split('Version: ')[1] ?? '');
    if (line.includes('KeyboardInterrupt:')) replies.give('interrupted', '');
    if (line.includes('raw REPL; CTRL-B to exit')) replies.give('banner', '');
    else if (line.includes('Traceback (most recent call last):')) replies.give('end', 'failed');
    else if (line.includes(END_MARKER)) replies.give('end', '');
    else {
      const output = line.split(ACCEPTED).at(-1) ?? '';
      // Every script is run with one line before it.
      this.emit(
        'data',
        output.replace(/(?<=File "[^"]*", line )\d+/, (number) => String(Number(number) - 1)),
      );
    }
  }
}
