import { expect, test } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { is_intel_hex, SCRIPT_PLACEHOLDER } from '../devices/intel_hex.ts';
import { connected } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { MicrobitRepl } from './microbit_repl.ts';
import { extractScript, getHexFile } from './script_hex.ts';

use_quick_clock();

const FIRMWARE = [':0100000042BD', ':020000040003F7', SCRIPT_PLACEHOLDER, ':04000005000153EDB6', ':00000001FF'].join(
  '\n',
);

test('a script takes the place of the placeholder', () => {
  expect(getHexFile(FIRMWARE, 'abc').split('\n')[2]).toBe(':10E000004D5003006162630000000000000000004A');
  expect(extractScript(FIRMWARE)).toBe('');
  expect(() => getHexFile(FIRMWARE, 'x'.repeat(8188))).toThrow('Too long');
});

test.each([
  ['fills one record', 'print(12345)', 2],
  ['is not ASCII', 'print("你好")', 2],
  ['is as long as can be', 'x'.repeat(8187), 512],
])('a script that %s is read back', (_, script, record_count) => {
  const hex = getHexFile(FIRMWARE, script);
  expect([extractScript(hex), hex.split('\n').length - 4, is_intel_hex(hex)]).toEqual([script, record_count, true]);
});

const TRACEBACK = 'Traceback (most recent call last):';

/** What the board prints for a text that contains the key. */
const OUTPUTS: Record<string, string[]> = {
  '\x01': ['raw REPL; CTRL-B to exit'],
  '\x03': [TRACEBACK, 'KeyboardInterrupt: '],
  uname: ['>OK', 'Version: 1.7.0', '====end===='],
  oops: ['>OK', TRACEBACK, '  File "<stdin>", line 3, in <module>'],
  'while True': ['>OK'],
  'fd.close()': ['>OK', '====end===='],
};

test('scripts are run, stored and interrupted', async () => {
  let say = (_bytes: Uint8Array) => {};
  const board = {
    heard: [] as string[],
    start(send: typeof say) {
      say = send;
    },
    hear(text: string) {
      board.heard.push(text);
      const [, lines = []] = Object.entries(OUTPUTS).find(([key]) => text.includes(key)) ?? [];
      for (const line of lines) say(new TextEncoder().encode(line));
    },
  };
  const { device } = await connected(board, (sps) => new MicrobitRepl(sps));
  const printed: string[] = [];
  device.on('data', (line) => printed.push(line));
  expect(device.firmwareVersion).toBe('1.7.0');

  await device.putScript("print('a\\b')\x04");
  expect(board.heard[0]).toContain("f('print(\\'a\\\\b\\') \\n')");
  await expect(device.executeScript('ignored')).rejects.toThrow('timeout');
  await expect(device.executeScript('pass\noops')).rejects.toThrow('failed');
  const endless = expect(device.executeScript('while True: pass')).rejects.toThrow('failed');
  await sleep(60_000);
  await device.stopScript();
  await endless;
  expect(printed).toContain('  File "<stdin>", line 2, in <module>');
});
