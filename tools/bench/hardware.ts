// What a sensor block of a connected Arduino costs.
import { ArduinoDevice } from '#features/hardware/arduino/arduino_device.ts';
import { arduino_functions } from '#features/hardware/arduino/arduino_functions.ts';
import { connected } from '#features/hardware/testing/fake_assistant.ts';
import { simulated_arduino } from '#features/hardware/testing/simulated_boards.ts';
import { median, tell } from './report.ts';

const CALLS = 100_000;

const { device } = await connected(simulated_arduino(), (sps) => new ArduinoDevice(sps, 'uno'));
const functions = arduino_functions(() => device);

for (const type of ['get_analog_port_value', 'is_button_pressed'] as const) {
  const read = functions[type] as (args: object) => unknown;
  const args = { pin: '2', status: 'on' };
  await read(args);
  const rounds = Array.from({ length: 9 }, () => {
    const began = performance.now();
    for (let call = 0; call < CALLS; call++) read(args);
    return ((performance.now() - began) * 1000) / CALLS;
  });
  tell('hardware', type, median(rounds));
}
