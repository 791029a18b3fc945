import { spawnSync } from 'node:child_process';
import fs, {
  chmodSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { create_fs_helper, is_tpx_file } from './fs_helper.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'files-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

test.each([
  ['/a/game.tpx4', true],
  ['/a/hero.tpxp', true],
  ['/a/game.tpx4.txt', false],
  ['/a/GAME.TPX4', true],
  ['/a.tpx/game', false],
])('%s is a project file: %s', (path, expected) => {
  expect(is_tpx_file(path)).toBe(expected);
});

test('a project is written whole, read back and renamed in its folder', () => {
  const files = create_fs_helper();
  expect([files.get_file_name(), files.get_dir_path()]).toEqual(['', '.']);
  const path = join(folder, 'game.tpx4');
  files.write_file(path, '{"a":1}');
  files.write_file(path, '{"a":2}');
  files.set_path(path);
  expect(files.rename_file('../../other.tpx4')).toBe('../../other.tpx4');
  expect(files.get_path()).toBe(join(folder, 'other.tpx4'));
  expect(files.read_file(files.get_path())).toBe('{"a":2}');
  // Some editors begin with a byte order mark.
  writeFileSync(files.get_path(), '\ufeff{"a":3}');
  expect(files.read_file(files.get_path())).toBe('{"a":3}');
  expect(readdirSync(folder)).toEqual(['other.tpx4']);
});

test('a save keeps the rights of a file, and takes the longest name', () => {
  const files = create_fs_helper();
  const path = join(folder, `${'长'.repeat(83)}.tpx4`);
  files.write_file(path, 'old');
  for (const mode of [0o600, 0o660]) {
    chmodSync(path, mode);
    files.write_file(path, 'new');
    expect(statSync(path).mode & 0o777).toBe(process.platform === 'win32' ? 0o666 : mode);
  }
});

test('a file has changed when somebody else has written it since its content was read or saved', () => {
  const files = create_fs_helper();
  const path = join(folder, 'game.tpx4');
  /** The file is read, or written, and remembered only a while later. */
  const use = (open: () => unknown, meanwhile = () => {}) => {
    open();
    meanwhile();
    files.set_path(path);
    return files.has_changed(path);
  };
  const write_theirs = () => writeFileSync(path, 'theirs');
  writeFileSync(path, 'opened');
  expect(use(() => files.read_file(path))).toBe(false);
  write_theirs();
  expect(files.has_changed(path)).toBe(true);
  expect(use(() => files.write_file(path, 'mine'))).toBe(false);
  expect(use(() => files.read_file(path), write_theirs)).toBe(true);
  expect(use(() => files.write_file(path, 'mine'), write_theirs)).toBe(true);
  files.write_file(path, 'mine');
  files.set_path(path);
  files.rename_file('match.tpx4');
  expect(files.has_changed(files.get_path())).toBe(false);
});

test('a rename never replaces another project', () => {
  const files = create_fs_helper();
  for (const name of ['a.tpx4', 'b.tpx4']) files.write_file(join(folder, name), name);
  files.set_path(join(folder, 'a.tpx4'));
  expect(() => files.rename_file('b.tpx4')).toThrow('exists already');
  files.rename_file('a.tpx4');
  expect([files.read_file(files.get_path()), files.read_file(join(folder, 'b.tpx4'))]).toEqual(['a.tpx4', 'b.tpx4']);
});

test('a failed write leaves the old file, and other files are out of reach', () => {
  const files = create_fs_helper();
  const path = join(folder, 'game.tpx4');
  files.write_file(path, 'old');
  expect(() => files.write_file(path, { toString: () => 'no text' } as never)).toThrow();
  expect(readFileSync(path, 'utf8')).toBe('old');
  expect(readdirSync(folder)).toEqual(['game.tpx4']);

  const other = join(folder, 'notes.txt');
  writeFileSync(other, '{}');
  files.set_path(path);
  for (const reach of [
    () => files.write_file(other, ''),
    () => files.read_file(other),
    () => files.rename_file('game.exe'),
  ])
    expect(reach).toThrow('is no project file');
  expect(files.get_path()).toBe(path);
});

/** Has the file system refuse a request; `when` says whether it does this time. */
function refuse(
  request: 'fchownSync' | 'fchmodSync' | 'fsyncSync' | 'renameSync',
  code: string,
  when: (...args: unknown[]) => boolean,
) {
  const original = fs[request] as (...args: unknown[]) => unknown;
  vi.spyOn(fs, request).mockImplementation((...args: unknown[]) => {
    if (when(...args)) throw Object.assign(new Error(code), { code });
    return original(...args) as never;
  });
  syncBuiltinESMExports();
}

describe('on a file system that refuses', () => {
  afterEach(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  });
  const always = () => true;
  const game = () => join(folder, 'game.tpx4');
  let tries = 0;

  test.each<[what: string, ...Parameters<typeof refuse>]>([
    ['owners', 'fchownSync', 'EPERM', always],
    ['permissions', 'fchmodSync', 'EPERM', always],
    ['to flush', 'fsyncSync', 'EINVAL', always],
    ['to replace a file that is being read', 'renameSync', 'EBUSY', () => tries++ < 2],
    ['to replace any file', 'renameSync', 'EEXIST', (_, to) => existsSync(String(to))],
  ])('%s a project is saved', (_, ...refusal) => {
    writeFileSync(game(), 'old', { mode: 0o600 });
    refuse(...refusal);
    create_fs_helper().write_file(game(), 'new');
    expect([readFileSync(game(), 'utf8'), readdirSync(folder)]).toEqual(['new', ['game.tpx4']]);
    if (process.platform !== 'win32') expect(statSync(game()).mode & 0o077).toBe(0);
  });

  test.each<[what: string, ...Parameters<typeof refuse>]>([
    ['for want of space', 'fsyncSync', 'ENOSPC', always],
    ['every new name', 'renameSync', 'EIO', always],
  ])('%s the old file stays, and the failure is told', (_, ...refusal) => {
    writeFileSync(game(), 'old');
    refuse(...refusal);
    expect(() => create_fs_helper().write_file(game(), 'new')).toThrow(refusal[1]);
    expect([readFileSync(game(), 'utf8'), readdirSync(folder)]).toEqual(['old', ['game.tpx4']]);
  });
});

test.each(['fsyncSync', 'renameSync'])(
  'a program killed before %s leaves the old file, and no trace after the next save',
  (step) => {
    const path = join(folder, 'game.tpx4');
    writeFileSync(path, 'old');
    const program = `
    import fs from 'node:fs';
    import { syncBuiltinESMExports } from 'node:module';
    fs.${step} = () => process.kill(process.pid, 'SIGKILL');
    syncBuiltinESMExports();
    const { create_fs_helper } = await import('./main/fs_helper.ts');
    create_fs_helper().write_file(${JSON.stringify(path)}, 'new');`;
    spawnSync(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', program]);
    // Without the kill there would be no draft left.
    expect([readFileSync(path, 'utf8'), readdirSync(folder).length]).toEqual(['old', 2]);
    create_fs_helper().write_file(path, 'new');
    expect([readFileSync(path, 'utf8'), readdirSync(folder)]).toEqual(['new', ['game.tpx4']]);
  },
);
