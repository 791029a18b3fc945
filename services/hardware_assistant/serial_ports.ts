export type PortInfo = { comName: string; productId?: string; vendorId?: string; serialNumber?: string };

export type OpenPort = { write(data: string | Buffer): void; flush(): void; close(): void };

/** `close` is called once, whether the port was closed or unplugged. */
export type PortListeners = { data(bytes: Buffer): void; error(error: Error): void; close(): void };

export type SerialPorts = {
  list(): Promise<PortInfo[]>;
  open(name: string, baud_rate: number, listeners: PortListeners): Promise<OpenPort>;
};

/** A native module, which most sessions never need. */
const load = async () => (await import('serialport')).SerialPort;

/** The serial ports of this machine. */
export const system_ports: SerialPorts = {
  async list() {
    const ports = await (await load()).list();
    return ports.map(({ path, ...info }) => ({ ...info, comName: path }));
  },
  async open(path, baudRate, { data, error, close }) {
    const port = new (await load())({ path, baudRate, autoOpen: false });
    await new Promise<void>((resolve, reject) => port.open((failure) => (failure ? reject(failure) : resolve())));
    port.on('data', data).on('error', error).once('close', close);
    return {
      write: (bytes) => port.write(bytes),
      flush: () => port.flush(),
      close: () => port.isOpen && port.close(),
    };
  },
};
