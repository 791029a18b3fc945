import type { HttpBindings } from '@hono/node-server';
import type { MiddlewareHandler } from 'hono';
import { refusal } from '../input.ts';
import { is_from_here } from '../port.ts';

/** Enough for a class behind one router, of whom each mistypes a code and asks for another. */
const MAX_TRIES = 100;
const PERIOD = 10 * 60_000;

/** Middleware for what a password or a code opens: nobody in the network finds one by trying them all. */
export function limit_tries(): MiddlewareHandler<{ Bindings: HttpBindings }> {
  /** By address. */
  const tries = new Map<string | undefined, number>();
  return async (c, next) => {
    const { socket } = c.env.incoming;
    if (is_from_here(socket)) return next();
    const { remoteAddress } = socket;
    const count = (change: number) => tries.set(remoteAddress, (tries.get(remoteAddress) ?? 0) + change);
    if ((tries.get(remoteAddress) ?? 0) >= MAX_TRIES) throw refusal(429, 'AC3_23');
    // Ahead of the answer: many at once are no way around.
    count(1);
    await next();
    // A right one does not count.
    if (c.res.status === 200) count(-1);
    else setTimeout(count, PERIOD, -1).unref();
  };
}
