import { clamp } from '#app/utils/numbers.ts';
import { sleep } from '#app/utils/sleep.ts';
import type { PortInfo, SerialPortSocket } from '../assistant/assistant_socket.ts';
import { HardwareDevice } from '../devices/hardware_device.ts';
import { Replies } from '../devices/replies.ts';
import { create_firmata_reader, messages, PinMode, sysex, to7BitArray } from './firmata.ts';

export const PWM_PINS = [3, 5, 6, 9, 10, 11];

/** Commands that only the maker's firmware knows. It answers with strings that begin with the same two digits. */
const [TONE, ULTRASONIC, INFRARED, DHT11, DISPLAY] = [0x5f, 0xc1, 0xc2, 0xc3, 0xc4];

/** In ms. */
const GREETING_LIMIT = 5000;
const REPLY_LIMIT = 2000;
const FIRST_REPORT_LIMIT = 500;
const DISPLAY_WARM_UP = 1000;
/** In µs. */
const SERVO_PULSE = [544, 2400] as const;

type PinUse = 'DigitalOutput' | 'PWMOutput' | 'DigitalSensor' | 'Servo' | 'Tone' | 'IRSensor';

/** An Uno or Nano with Firmata. */
export class ArduinoDevice extends HardwareDevice {
  readonly hardwareType = 'arduino_firmata';
  protected readonly baudRate = 57_600;
  readonly boardModel: 'uno' | 'nano';
  private readonly replies = new Replies<number[]>();
  /** One entry for a pin, as input or as output: each use ends the other. */
  private readonly pinMapping = new Map<number, PinUse>();
  /** The last reports, under "a" and the channel or "d" and the port; a promise until the first has come. */
  private readonly pinReportValues = new Map<string, number | Promise<number>>();
  /** What was written, by port. */
  private levels: number[] = [];
  private IRSensor_value = 0;
  private LCD_I2C_1602_inited = false;

  constructor(sps: SerialPortSocket, boardModel: 'uno' | 'nano') {
    super(sps);
    this.boardModel = boardModel;
  }

  protected readonly reader = {
    data: create_firmata_reader({
      analog: (channel, value) => this.take_report(`a${channel}`, value),
      digital: (port, levels) => this.take_report(`d${port}`, levels),
      firmware: (major, minor) => this.replies.give('firmware', [major, minor]),
      string: (text) => this.take_string(text),
    }),
  };

  /** Opening the port restarts most boards, and they greet by themselves. The others are asked. */
  protected async checkingFirmware() {
    const [major, minor] = await this.replies
      .wait('firmware', GREETING_LIMIT)
      .catch(() => this.request(messages.query_firmware(), 'firmware', GREETING_LIMIT));
    return `${major}.${minor}.0`;
  }

  protected flash_request({ comName }: PortInfo, firmwareHEX: string): [string, object] {
    return ['arduino', { port: comName, boardModel: this.boardModel, firmwareHEX }];
  }

  reset() {
    this.send(messages.reset());
    this.forget();
  }

  protected forget() {
    this.replies.fail_all('disconnected');
    this.pinMapping.clear();
    this.pinReportValues.clear();
    this.levels = [];
    this.IRSensor_value = 0;
    this.LCD_I2C_1602_inited = false;
  }

  write_digital(pin: number, is_high: boolean) {
    if (this.use(pin, 'DigitalOutput')) this.send(messages.pin_mode(pin, PinMode.OUTPUT));
    this.send(messages.digital_write(pin >> 3, this.set_level(pin, is_high)));
  }

  write_pwm(pin: number, duty: number) {
    if (!PWM_PINS.includes(pin)) throw new Error(`${pin} is not PWM pin`);
    if (this.use(pin, 'PWMOutput')) this.send(messages.pin_mode(pin, PinMode.PWM));
    this.send(messages.analog_write(pin, clamp(duty, 0, 255)));
  }

  write_servo(pin: number, angle: number) {
    if (this.use(pin, 'Servo')) this.send(messages.servo_config(pin, ...SERVO_PULSE));
    this.send(messages.analog_write(pin, angle));
  }

  /** At once, but for the first reading of a run: until the board has reported there is nothing true to say. */
  read_digital(pin: number): boolean | Promise<boolean> {
    const port = pin >> 3;
    const is_new = this.use(pin, 'DigitalSensor');
    if (is_new) this.send(messages.pin_mode(pin, PinMode.INPUT));
    const levels = (is_new ? undefined : this.pinReportValues.get(`d${port}`)) ?? this.watch('d', port);
    const is_high = (value: number) => (value & (1 << (pin & 7))) !== 0;
    return typeof levels === 'number' ? is_high(levels) : levels.then(is_high);
  }

  /** From 0 to 1023. */
  read_analog(channel: number) {
    this.check();
    return this.pinReportValues.get(`a${channel}`) ?? this.watch('a', channel);
  }

  /** In mm. */
  async UltrasonicSensorHCSR04(trigger: number, echo: number) {
    this.check();
    const [distance = Number.NaN] = await this.request(sysex(ULTRASONIC, trigger, echo), `C1-${trigger}-${echo}`);
    return distance;
  }

  async DHT11(pin: number) {
    this.check();
    const [humidity, temperature] = await this.request(sysex(DHT11, pin), `C3-${pin}`);
    return { humidity, temperature };
  }

  Tone(pin: number, frequency: number, duration: number) {
    this.use(pin, 'Tone');
    this.send(sysex(TONE, 0, pin, ...to7BitArray([frequency, duration])));
  }

  stop_tone(pin: number) {
    this.send(sysex(TONE, 1, pin));
  }

  /** The code that has come since the last call, or 0. */
  IRSensor(pin: number) {
    if (this.use(pin, 'IRSensor')) this.send(sysex(INFRARED, pin));
    const code = this.IRSensor_value;
    this.IRSensor_value = 0;
    return code;
  }

  async LCD_I2C_1602(line: 1 | 2, text: string) {
    if (await this.init_display()) await sleep(DISPLAY_WARM_UP);
    const shown = text.replace(/\p{Cc}/gu, ' ').slice(0, 15);
    await this.request(messages.string(`C4${line - 1}${shown.padEnd(16)}`), 'C4-TEXT');
  }

  async control_display(command: 'backlight_on' | 'backlight_off' | 'clear') {
    const code = { backlight_on: 1, backlight_off: 2, clear: 3 }[command];
    await this.init_display();
    await this.request(sysex(DISPLAY, code), `C4-0${code}`);
  }

  /** Whether it had to be done. */
  private async init_display() {
    if (this.LCD_I2C_1602_inited) return false;
    await this.request([...sysex(DISPLAY, 0), ...sysex(DISPLAY, 1)], 'C4-00');
    this.LCD_I2C_1602_inited = true;
    return true;
  }

  private check() {
    if (!this.firmwareReady) throw new Error('firmware');
  }

  /** Whether the pin has to be set up for this use. */
  private use(pin: number, use: PinUse) {
    this.check();
    if (this.pinMapping.get(pin) === use) return false;
    this.pinMapping.set(pin, use);
    // A high level left on an input would switch its pull-up on.
    this.set_level(pin, false);
    return true;
  }

  private set_level(pin: number, is_high: boolean) {
    const bit = 1 << (pin & 7);
    const others = (this.levels[pin >> 3] ?? 0) & ~bit;
    this.levels[pin >> 3] = is_high ? others | bit : others;
    return is_high ? others | bit : others;
  }

  private watch(kind: 'a' | 'd', index: number) {
    const key = kind + index;
    const message = kind === 'a' ? messages.report_analog(index) : messages.report_digital(index);
    const ask = () =>
      this.request(message, key, FIRST_REPORT_LIMIT).then(
        ([value = 0]) => value,
        () => 0,
      );
    // A report that is still on its way does not know of a pin that has just become an input.
    const before = this.pinReportValues.get(key);
    const first = before instanceof Promise ? before.then(ask) : ask();
    this.pinReportValues.set(key, first);
    return first;
  }

  private take_report(key: string, value: number) {
    if (!this.pinReportValues.has(key)) return;
    this.pinReportValues.set(key, value);
    this.replies.give(key, [value]);
  }

  private take_string(text: string) {
    const [command, rest] = [text.slice(0, 2), text.slice(3)];
    // A dash separates; a second one is the sign of a temperature.
    const numbers = rest.split(/(?<=\d)-/).map(Number);
    if (command === 'C1') this.replies.give(`C1-${numbers[0]}-${numbers[1]}`, numbers.slice(2));
    if (command === 'C2') this.IRSensor_value = Number(rest);
    if (command === 'C3') this.replies.give(`C3-${numbers[0]}`, numbers.slice(1));
    if (command === 'C4') this.replies.give(`C4-${rest}`, []);
  }

  private send(bytes: number[]) {
    this.port.write(Uint8Array.from(bytes));
  }

  private request(bytes: number[], key: string, limit = REPLY_LIMIT) {
    this.send(bytes);
    return this.replies.wait(key, limit);
  }
}
