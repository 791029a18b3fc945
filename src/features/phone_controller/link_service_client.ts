/** The link service is a program on this machine that opens ports for the editor in a browser. */
import { io } from 'socket.io-client';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';

const READY_LIMIT = 500;
const CALL_LIMIT = 10_000;

const { origin, pathname } = new URL(get_client_config().link_service);
const socket = io(origin, { path: pathname, transports: ['websocket'], autoConnect: false, forceNew: true });

const SOCKET_EVENTS = { READY: 'connect', DISCONNECT: 'disconnect' } as const;

export const link_service_client = {
  /** Connects, and again whenever the service comes back. */
  start: () => void socket.connect(),
  on: (event: keyof typeof SOCKET_EVENTS, listener: () => void) => void socket.on(SOCKET_EVENTS[event], listener),
  on_notification: <Payload>(name: string, listener: (payload: Payload) => void) => void socket.on(name, listener),
  async call<Result>(path: string[], args: unknown[] = []): Promise<Result> {
    const { result, error } = await socket.timeout(CALL_LIMIT).emitWithAck('call', path, args);
    if (error) throw new Error(error);
    return result;
  },
};

export const is_link_service_ready = async () =>
  socket.connected ||
  new Promise<boolean>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      socket.off('connect', end);
      resolve(socket.connected);
    };
    const timer = setTimeout(end, READY_LIMIT);
    socket.on('connect', end);
  });

/** Nothing when the newest version cannot be found out. */
export async function link_service_installer_url(env: string) {
  const [platform, ending] = navigator.platform === 'MacIntel' ? ['mac', 'dmg'] : ['win64', 'exe'];
  const folder = `${get_client_config().cdn_path}${env === 'production' ? '' : '/test'}/541`;
  const request = { url: `${folder}/${platform}.json`, params: { nocache: Date.now() } };
  const { version = '' } = (await http_request<{ version?: string }>(request).catch(() => undefined)) ?? {};
  return /^[\d.]+$/.test(version) ? `${folder}/velmora-assistant-${version}-${platform}.${ending}` : undefined;
}
