import { md5 } from 'js-md5';
import { afterEach, expect, test, vi } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { ArduinoDevice } from '../arduino/arduino_device.ts';
import { MicrobitSerialPort } from '../microbit/microbit_serial_port.ts';
import { fake_assistant, PORT } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { simulated_arduino, simulated_elf, simulated_microbit } from '../testing/simulated_boards.ts';
import { ElfMini } from '../weeemake/elf_mini.ts';
import { connect_device } from './connect_device.ts';
import type { HardwareDevice } from './hardware_device.ts';

use_quick_clock();
afterEach(() => void vi.unstubAllGlobals());

const HEX = ':0100000042BD\n:00000001FF\n';
const BROKEN_HEX = HEX.replace('42', '43');

type File = { text?: string; hash?: string; status?: number };

function connect(device: HardwareDevice, version: string, { text = HEX, hash = md5(text), status = 200 }: File = {}) {
  const config = { [device.hardwareType]: { version, name: 'board.hex', hash } };
  vi.stubGlobal('fetch', async ({ pathname }: URL) =>
    pathname === '/hardware/config.json' ? Response.json(config) : new Response(text, { status }),
  );
  return connect_device(device, PORT, { configURL: 'app://editor/hardware/', on_install() {} });
}

/** Keeps what is flashed, and answers with what `flash` gives. */
function flashing({ requests, tell }: ReturnType<typeof fake_assistant>, flash = (): unknown => undefined) {
  const flashed: unknown[] = [];
  requests.on('firmware-flash', (...request) => {
    flashed.push(...request);
    tell('firmware-done', flash());
  });
  return flashed;
}

test.each<[string, number, File, boolean]>([
  ['current firmware', 10, {}, false],
  ['old firmware', 9, {}, true],
  ['old firmware and a missing file', 9, { status: 404 }, false],
  ['old firmware and a web page in place of the file', 9, { text: '<html>' }, false],
  ['old firmware and a damaged file', 9, { text: BROKEN_HEX }, false],
  ['old firmware and another file than was meant', 9, { hash: md5('') }, false],
  ['old firmware and no hash', 9, { hash: '' }, false],
])('an Arduino with %s is connected', async (_, major, file, is_flashed) => {
  const assistant = fake_assistant(simulated_arduino(major));
  const flashed = flashing(assistant);
  const device = new ArduinoDevice(assistant.sps, 'nano');
  expect([await connect(device, '10.0.0', file), device.firmwareReady]).toEqual(['connect_success', true]);
  expect(flashed).toEqual(is_flashed ? ['arduino', { port: 'COM3', boardModel: 'nano', firmwareHEX: HEX }] : []);
});

test('a micro:bit with other firmware is asked once, flashed and asked again', async () => {
  const answers = { M01: '1.1.1' };
  const board = simulated_microbit(answers);
  const assistant = fake_assistant(board);
  const flashed = flashing(assistant, () => void Object.assign(answers, { M01: '1.1.0' }));
  expect(await connect(new MicrobitSerialPort(assistant.sps), '1.1.0')).toBe('connect_success');
  expect(flashed).toEqual(['microbit', { firmware: HEX, serialNumber: '9900', portName: 'COM3' }]);
  expect(board.heard).toEqual(['2 M01', '3 M01']);
});

test.each<[string, File, 'unplug' | 'quit' | undefined]>([
  ['network_error', { status: 404 }, undefined],
  ['firmware_error', {}, undefined],
  ['no_firmware', { hash: '' }, undefined],
  ['connect_failed', {}, 'unplug'],
  ['no_hardware_assistant', {}, 'quit'],
])('a silent board ends in %s', async (outcome, file, mishap) => {
  const assistant = fake_assistant(simulated_elf({ M5: null }));
  flashing(assistant, () => 'refused');
  if (mishap) void sleep(600).then(assistant[mishap]);
  expect(await connect(new ElfMini(assistant.sps), '2.7.0', file)).toBe(outcome);
});
