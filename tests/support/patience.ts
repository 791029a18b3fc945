import { vi } from 'vitest';
import { WAIT_LIMIT } from './limits.ts';

const { waitFor, waitUntil } = vi;

/** They wait as long as `expect.poll` does: there is no setting for it, and one second is too short on a busy machine. */
vi.waitFor = (check, options = WAIT_LIMIT) => waitFor(check, options);
vi.waitUntil = (check, options = WAIT_LIMIT) => waitUntil(check, options);
