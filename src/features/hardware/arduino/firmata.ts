/** The part of the Firmata protocol that the Arduino driver speaks. */

export const PinMode = { INPUT: 0, OUTPUT: 1, PWM: 3 } as const;

const DIGITAL_MESSAGE = 0x90;
const REPORT_ANALOG = 0xc0;
const REPORT_DIGITAL = 0xd0;
const ANALOG_MESSAGE = 0xe0;
const START_SYSEX = 0xf0;
const SET_PIN_MODE = 0xf4;
const END_SYSEX = 0xf7;
const REPORT_VERSION = 0xf9;
const SYSTEM_RESET = 0xff;
const SERVO_CONFIG = 0x70;
const STRING_DATA = 0x71;
const REPORT_FIRMWARE = 0x79;

export const to7BitArray = (values: number[]) => values.flatMap((value) => [value & 0x7f, (value >> 7) & 0x7f]);

export const sysex = (...bytes: number[]) => [START_SYSEX, ...bytes, END_SYSEX];

/** Digital pins travel in ports of eight. */
export const messages = {
  pin_mode: (pin: number, mode: number) => [SET_PIN_MODE, pin, mode],
  digital_write: (port: number, levels: number) => [DIGITAL_MESSAGE | port, ...to7BitArray([levels])],
  analog_write: (pin: number, value: number) => [ANALOG_MESSAGE | pin, ...to7BitArray([value])],
  report_analog: (channel: number) => [REPORT_ANALOG | channel, 1],
  report_digital: (port: number) => [REPORT_DIGITAL | port, 1],
  servo_config: (pin: number, min: number, max: number) => sysex(SERVO_CONFIG, pin, ...to7BitArray([min, max])),
  string: (text: string) => sysex(STRING_DATA, ...to7BitArray([...new TextEncoder().encode(text), 0])),
  query_firmware: () => [REPORT_VERSION, ...sysex(REPORT_FIRMWARE)],
  reset: () => [SYSTEM_RESET],
};

type FirmataListeners = {
  analog(channel: number, value: number): void;
  digital(port: number, levels: number): void;
  firmware(major: number, minor: number): void;
  string(text: string): void;
};

const LONGEST_MESSAGE = 1024;

const join = (low = 0, high = 0) => low | (high << 7);

/** Reads a board's bytes, however they are cut. A command byte always starts a message, so noise costs one at most. */
export function create_firmata_reader(listeners: FirmataListeners) {
  let message: number[] = [];

  function read_sysex([, command, ...data]: number[]) {
    if (command === REPORT_FIRMWARE && data.length >= 2) listeners.firmware(data[0] ?? 0, data[1] ?? 0);
    if (command !== STRING_DATA) return;
    const codes = data.flatMap((low, at) => (at % 2 ? [] : join(low, data[at + 1]) || []));
    listeners.string(String.fromCharCode(...codes));
  }

  function read(byte: number) {
    if (byte === END_SYSEX && message[0] === START_SYSEX) read_sysex(message);
    if (byte & 0x80) message = [];
    if (message.length < LONGEST_MESSAGE) message.push(byte);
    if (message.length !== 3) return;
    const [command = 0, low, high] = message;
    if ((command & 0xf0) === ANALOG_MESSAGE) listeners.analog(command & 0x0f, join(low, high));
    if ((command & 0xf0) === DIGITAL_MESSAGE) listeners.digital(command & 0x0f, join(low, high));
  }

  return (bytes: Uint8Array) => bytes.forEach(read);
}
