import { strToU8, Zip, ZipDeflate, zipSync } from 'fflate';
import { expect, test } from 'vitest';
import { read_sb3 } from './read_sb3.ts';

const stage = { isStage: true, name: 'Stage' };
const archive = (project: unknown, path = 'project.json') => zipSync({ [path]: strToU8(JSON.stringify(project)) });
const read = (...parts: Uint8Array<ArrayBuffer>[]) => read_sb3(new Blob(parts));

test.each([
  ['no zip', strToU8('<html></html>'), 'no project.json'],
  ['no project.json', archive({}, 'sprite.json'), 'no project.json'],
  ['null', archive(null), 'Not a Scratch 3 project'],
  ['a block that is a number', archive({ targets: [{ ...stage, blocks: { a: 1 } }] }), 'Not a Scratch 3 project'],
  ['no stage', archive({ targets: [] }), 'one stage'],
  ['a hundred thousand sprites', archive({ targets: Array(1e5).fill(stage) }), 'Not a Scratch 3 project'],
  ['its end cut off', archive({ targets: [stage] }).slice(0, 60), /./],
])('a file with %s is refused', async (_, bytes, reason) => {
  await expect(read(bytes)).rejects.toThrow(reason);
});

test('a project in a folder is found', async () => {
  const { project } = await read(archive({ targets: [stage] }, 'game/project.json'));
  expect(project.targets).toMatchObject([{ name: 'Stage', costumes: [], blocks: {} }]);
});

test('a small file that unpacks to much more than any project of its size is refused', async () => {
  const silence = new Uint8Array(2 ** 26);
  await expect(read(zipSync({ 'silence.wav': silence }, { level: 1 }))).rejects.toThrow('too large');
});

test('a zip bomb is refused, though it declares no size', async () => {
  const entry: Uint8Array<ArrayBuffer>[] = [];
  const zeros = new ZipDeflate('zeros.png', { level: 1 });
  new Zip((_error, chunk) => entry.push(chunk)).add(zeros);
  zeros.push(new Uint8Array(2 ** 22), true);
  await expect(read(...Array.from({ length: 2000 }, () => entry).flat())).rejects.toThrow('too large');
});
