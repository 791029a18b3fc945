const ASSISTANT_PORT = '23321';
const LOOPBACK = ['localhost', '127.0.0.1', '[::1]'];

/** The hardware assistant signs its certificate itself. No other server may. */
export function is_hardware_assistant(url: string) {
  if (!URL.canParse(url)) return false;
  const { hostname, port } = new URL(url);
  return LOOPBACK.includes(hostname) && port === ASSISTANT_PORT;
}
