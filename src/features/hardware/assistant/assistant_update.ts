/** Nothing in the editor calls this. The connect dialog offers a newer assistant for download instead. */
import { ask, listen, type SerialPortSocket, wait_on } from './assistant_socket.ts';

/** In ms. */
const ANSWER_LIMIT = 5000;
const INSTALL_LIMIT = 30 * 60_000;

/**
 * The description of the assistant's update, or nothing when it has none. With `install` it answers once the assistant
 * has updated itself and is back, for which the socket has to reconnect by itself.
 */
export async function checkForUpdates(
  sps: SerialPortSocket,
  install: boolean,
  on_progress?: (percent: number) => void,
) {
  let is_downloaded = false;
  const stop_listening = listen(sps, {
    'update-progress': ({ percent }) => on_progress?.(percent),
    'update-downloaded'() {
      is_downloaded = true;
    },
  });
  try {
    const update = await ask<unknown>(sps, ['check-for-updates', install], ANSWER_LIMIT, (resolve) => ({
      'update-available': resolve,
      'update-not-available': () => resolve(undefined),
    }));
    if (!update || !install) return update;
    await wait_on(sps, INSTALL_LIMIT, (connect, reject) => ({
      connect,
      disconnect: () => is_downloaded || reject('offline'),
    }));
    return update;
  } finally {
    stop_listening();
  }
}
