/** Loaded ahead of Electron's installer: what has arrived of a download stays beside it, and only the rest is fetched. */
import { readFileSync, rmSync, statSync } from 'node:fs';
import { open } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { lock_file } from '../services/lock_file.ts';

const NEWS_STEP = 20e6;
const folder = dirname(process.argv[1] ?? '');
const { fetch } = globalThis;
let next_news = 0;

const size_of = (file: string) => statSync(file, { throwIfNoEntry: false })?.size ?? 0;
const in_mb = (bytes: number) => Math.round(bytes / 1e6);

async function fetch_rest(url: string, file: string) {
  const start = size_of(file);
  const { ok, status, headers, body } = await fetch(url, { headers: { range: `bytes=${start}-` } });
  // Nothing is left.
  if (status === 416) return;
  if (!ok || !body) throw new Error(`${url} answers ${status}`);
  // Some servers send it all again.
  let size = status === 206 ? start : 0;
  const total = size + Number(headers.get('content-length'));
  await using output = await open(file, status === 206 ? 'a' : 'w');
  for await (const chunk of body) {
    if (size >= next_news) {
      console.log(`Electron: ${in_mb(size)} of ${in_mb(total)} MB are here.`);
      next_news = size + NEWS_STEP;
    }
    await output.appendFile(chunk);
    size += chunk.length;
  }
}

/** A connection that breaks is followed by another, as long as each brings something. */
async function fetch_all(url: string, file: string) {
  const size = size_of(file);
  try {
    await fetch_rest(url, file);
  } catch (error) {
    if (size_of(file) <= size) throw error;
    await fetch_all(url, file);
  }
}

globalThis.fetch = async (input) => {
  const url = String(input);
  const file = join(folder, basename(new URL(url).pathname));
  if (!lock_file(`${file}.lock`)) throw new Error('Another start is fetching it.');
  // A server may be silent for minutes.
  console.log('Fetching Electron, for the desktop window ...');
  await fetch_all(url, file);
  // The installer checks it, and keeps it elsewhere. If it is damaged, the next start fetches all of it.
  process.on('exit', () => rmSync(file));
  return new Response(readFileSync(file));
};

// It ends with the program that started it.
process.on('disconnect', () => process.exit(1));
process.channel?.unref();
