// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { choose_files } from './choose_files.ts';

test('a WAV file that is chosen in Firefox is one like any other', async () => {
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    const file = new File(['beat'], 'beat.wav', { type: 'audio/x-wav' });
    Object.defineProperty(this, 'files', { value: [file] });
    this.dispatchEvent(new Event('change'));
  });
  const [file] = await new Promise<File[]>((done) => choose_files('.wav', done));
  expect([file?.name, file?.type, await file?.text()]).toEqual(['beat.wav', 'audio/wav', 'beat']);
});
