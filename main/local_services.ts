import { claim_port, data_folder } from '../services/port.ts';
import { start_services } from '../services/server.ts';
import { PAGE_FOLDER } from './local_files.ts';

/** Starts the local services in this process, unless they run already or TAVLON_SERVICES names others. Gives their URL. */
export async function ensure_services() {
  if (process.env.TAVLON_SERVICES) return process.env.TAVLON_SERVICES;
  const folder = data_folder();
  const { url, server } = await claim_port(folder);
  if (server) start_services(server, { folder, pages: [PAGE_FOLDER] });
  return url;
}
