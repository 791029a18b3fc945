import { ask, listen, type SerialPortSocket, TIMEOUT } from './assistant_socket.ts';

export type PortListeners = {
  data?(bytes: Uint8Array): void;
  /** With it, the assistant splits the data at "\r\n". */
  line?(line: string): void;
  /** Once for a port that was open: closed, unplugged, failed, or gone with the assistant. */
  close(): void;
};

const CLOSE_LIMIT = 2000;

/** One opening of a serial port, through the assistant. */
export class SerialPort {
  isOpen = false;
  readonly portName: string;
  private readonly sps: SerialPortSocket;
  private readonly listeners: PortListeners;
  private stop_listening = () => {};

  constructor(sps: SerialPortSocket, portName: string, listeners: PortListeners) {
    this.sps = sps;
    this.portName = portName;
    this.listeners = listeners;
  }

  /** Fails with the assistant's own words. */
  async open(baudRate: number) {
    const { sps, portName, listeners } = this;
    const opened = ask(sps, ['port-open', portName, { baudRate }], TIMEOUT, (resolve, reject) => ({
      'port-error': (name, error) => name === portName && reject(error),
      'port-open': (name) => {
        if (name !== portName) return;
        this.begin();
        resolve();
      },
    }));
    if (listeners.line && sps.connected) sps.emit('port-pipe', portName, 'Readline', { delimiter: '\r\n' });
    await opened;
  }

  write(data: string | Uint8Array) {
    if (this.isOpen) this.sps.emit('port-write', this.portName, data);
  }

  /** Control characters become spaces, so that no text starts a second command. */
  write_line(line: string, ending: string) {
    this.write(line.replace(/\p{Cc}/gu, ' ') + ending);
  }

  /** Waits until the system has let go of the port, for two seconds at most. */
  async close() {
    if (!this.isOpen) return;
    this.end();
    await ask(this.sps, ['port-close', this.portName], CLOSE_LIMIT, (resolve) => ({
      'port-close': (name) => name === this.portName && resolve(),
    })).catch(() => {});
  }

  private begin() {
    const { portName, listeners } = this;
    this.isOpen = true;
    this.stop_listening = listen(this.sps, {
      'port-data': (name, data) =>
        name === portName &&
        listeners.data?.(typeof data === 'string' ? new TextEncoder().encode(data) : new Uint8Array(data)),
      'parser-data': (name, line) => name === portName && listeners.line?.(line),
      'port-error': (name) => name === portName && this.close(),
      'port-close': (name) => name === portName && this.end(),
      disconnect: () => this.end(),
    });
  }

  private end() {
    this.isOpen = false;
    this.stop_listening();
    this.listeners.close();
  }
}
