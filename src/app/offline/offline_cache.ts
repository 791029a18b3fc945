import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { _init_sw } from './register_worker.ts';

let is_started = false;

// The development server's files change with every edit: a cache would keep old ones.
const can_use_service_worker = () => !import.meta.env.DEV && !is_started && 'serviceWorker' in navigator;

/** Keeps the editor's files for times without a network. The desktop application has them anyway. */
export async function init_service_worker() {
  if (!can_use_service_worker() || is_desktop_app()) return;
  is_started = true;
  await _init_sw();
}
