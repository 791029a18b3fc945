const ASSISTANT_PORT = '23321';
const FENN_PORT = '8964';
const LOOPBACK = ['localhost', '127.0.0.1', '[::1]'];

/** The hardware assistant and the Fenn editor sign their certificates themselves. No other server may. */
export function may_sign_itself(url: string) {
  if (!URL.canParse(url)) return false;
  const { hostname, port } = new URL(url);
  return LOOPBACK.includes(hostname) && [ASSISTANT_PORT, FENN_PORT].includes(port);
}
