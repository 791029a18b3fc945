import { Unzip, UnzipInflate } from 'fflate';
import { parse_sb3_project, type Sb3Project } from './sb3_project.ts';

const MAX_UNPACKED_BYTES = 256 * 2 ** 20;
/** Images and sounds hardly shrink, scripts and lists tenfold. What shrinks more must fit in here. */
const MAX_EMPTY_BYTES = 32 * 2 ** 20;
const USUAL_SHRINKING = 20;
/** To read more takes minutes, however small they are. */
const MAX_FILES = 10_000;
/** Deflate shrinks data up to a thousandfold, so a slice this small cannot fill the memory by itself. */
const SLICE_BYTES = 2 ** 15;

/** By file name, without the folder: an archive made by hand has everything in one. */
export type Sb3Files = Map<string, Uint8Array<ArrayBuffer>>;
export type Sb3 = { project: Sb3Project; files: Sb3Files };

function joined(chunks: Uint8Array<ArrayBuffer>[]) {
  const all = new Uint8Array(chunks.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const chunk of chunks) {
    all.set(chunk, at);
    at += chunk.length;
  }
  return all;
}

/** Counts the bytes as they come, because the sizes that an archive declares may be false. */
async function unzip(archive: Blob): Promise<Sb3Files> {
  const files: Sb3Files = new Map();
  let unpacked = 0;
  let failure: Error | undefined;
  const most = Math.min(MAX_EMPTY_BYTES + USUAL_SHRINKING * archive.size, MAX_UNPACKED_BYTES);
  let count = 0;
  const reader = new Unzip((file) => {
    count += 1;
    const chunks: Uint8Array<ArrayBuffer>[] = [];
    file.ondata = (error, chunk, is_last) => {
      if (error) {
        failure = error;
        return;
      }
      unpacked += chunk.length;
      chunks.push(chunk);
      if (is_last) files.set(file.name.slice(file.name.lastIndexOf('/') + 1), joined(chunks));
    };
    file.start();
  });
  reader.register(UnzipInflate);
  for (let at = 0; at < archive.size; at += SLICE_BYTES) {
    const slice = await archive.slice(at, at + SLICE_BYTES).arrayBuffer();
    reader.push(new Uint8Array(slice), at + SLICE_BYTES >= archive.size);
    if (failure) throw failure;
    if (unpacked > most || count > MAX_FILES) throw new Error('The archive is too large when unpacked.');
  }
  return files;
}

/** Throws for what is no Scratch 3 project. */
export async function read_sb3(archive: Blob): Promise<Sb3> {
  const files = await unzip(archive);
  const description = files.get('project.json');
  if (!description) throw new Error('The archive has no project.json.');
  const project = parse_sb3_project(new TextDecoder().decode(description));
  return { project, files };
}
