import { expect, test, vi } from 'vitest';
import { fake_assistant } from '../testing/fake_assistant.ts';
import { ArduinoCompiler } from './arduino_compiler.ts';

const BUNDLE = { url: 'https://static.example/builder.zip', sha256: 'a'.repeat(64) };

test('the builder is installed only from a safe source, with its progress', async () => {
  const { sps, requests, tell } = fake_assistant();
  const [compiler, progressCallback, asked] = [new ArduinoCompiler(sps), vi.fn(), vi.fn()];
  requests.on('arduino-builder-init', asked);
  await expect(compiler.initCompiler({ ...BUNDLE, url: 'http://static.example/' })).rejects.toThrow('HTTPS');
  await expect(compiler.initCompiler({ ...BUNDLE, sha256: '' })).rejects.toThrow('SHA-256');
  tell('arduino-builder-debug', 'downloading', { percent: 0.456 });
  tell('arduino-builder-reply');
  await compiler.initCompiler(BUNDLE, { progressCallback });
  expect(asked).toHaveBeenCalledExactlyOnceWith({ ...BUNDLE, force: false });
  expect(progressCallback).toHaveBeenCalledExactlyOnceWith(46);
});

test('compiling tells its progress and fails with the assistant’s error', async () => {
  const { sps, tell } = fake_assistant();
  const compileProgressCallback = vi.fn();
  for (const line of ['info ||| Progress {0} ||| [45] ', 'Progress ||| [46]', 'a ||| Progress ||| [47] ||| b'])
    tell('arduino-builder-debug', 'compiling', line);
  tell('arduino-builder-compile-reply', 'no setup()');
  await expect(new ArduinoCompiler(sps).compileCode('', { compileProgressCallback })).rejects.toThrow('no setup()');
  expect(compileProgressCallback).toHaveBeenCalledExactlyOnceWith('45');
});
