import { accessSync, constants, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import type { Server } from 'node:http';
import { hostname, networkInterfaces } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import env_paths from 'env-paths';
import { type Lock, lock_file } from './lock_file.ts';
import { close_server, keep_port, listen_for, STARTING, server_name, url_of } from './port.ts';

/** A data folder that this process has to itself, and the server on its port. */
export type Claim = { server: Server; lock: Lock };

/** Where the services keep what they are given. */
export const data_folder = () => resolve(process.env.TAVLON_DATA || env_paths('tavlon', { suffix: '' }).data);

/** Whoever has the folder does not answer here: most likely it is open on another computer. */
export class FolderInUse extends Error {
  constructor(folder: string, computer = '?') {
    super(`Tavlon is already open with the folder ${folder}, on the computer "${computer}". Close it there first.`);
  }
}

/** Names who has the folder, for the next start. Only the lock says that it is held. */
const HOLDER_FILE = 'open_at.json';
type Holder = { url: string; computer: string };

function read_holder(folder: string): Partial<Holder> {
  try {
    return JSON.parse(readFileSync(join(folder, HOLDER_FILE), 'utf8'));
  } catch {
    return {};
  }
}

async function take_folder(folder: string, address?: string): Promise<Claim | undefined> {
  const lock = lock_file(join(folder, 'lock'));
  if (!lock) return undefined;
  let server: Server | undefined;
  try {
    server = await listen_for(folder, address);
    const holder: Holder = { url: url_of(server), computer: hostname() };
    writeFileSync(join(folder, HOLDER_FILE), JSON.stringify(holder));
    keep_port(folder, server);
    return { server, lock };
  } catch (error) {
    // The next start gets the same port, though this process goes on without services.
    if (server) await close_server(server);
    lock.release();
    throw error;
  }
}

/** Not after `--host` in a network that the computer has left: nobody would answer there, nor refuse. */
const is_own_address = (url: string) =>
  Object.values(networkInterfaces()).some((all) => all?.some(({ address }) => url.startsWith(`http://${address}:`)));

/** The status with which the holder's services answer on this computer; nothing when they don't. */
async function ask_holder(folder: string, { url = '', computer }: Partial<Holder>) {
  if (computer !== hostname() || !is_own_address(url)) return undefined;
  const answer = await fetch(url, { method: 'HEAD', signal: AbortSignal.timeout(10_000) }).catch(() => undefined);
  return answer?.headers.get('server') === server_name(folder) ? answer.status : undefined;
}

function make_folder(folder: string) {
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    accessSync(folder, constants.W_OK);
  } catch (cause) {
    throw new Error(`Tavlon keeps accounts and cloud projects in the folder ${folder}, but cannot write there.`, {
      cause,
    });
  }
}

/** Takes a data folder, or gives the URL of the services that have it already. `address`: this computer's, in the network. */
export async function claim_folder(folder: string, address?: string): Promise<Claim | { url: string }> {
  make_folder(folder);
  // A short silence may be another start handing the folder to its desktop process.
  for (let silences = 0; silences < 10; await wait(300)) {
    const claim = await take_folder(folder, address);
    if (claim) return claim;
    const holder = read_holder(folder);
    const status = await ask_holder(folder, holder);
    if (!status) silences += 1;
    else if (status !== STARTING) return { url: String(holder.url) };
  }
  throw new FolderInUse(folder, read_holder(folder).computer);
}

/** For another process to take. */
export async function release_folder({ server, lock }: Claim) {
  await close_server(server);
  lock.release();
}
