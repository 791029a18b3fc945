import { vi } from 'vitest';

const { waitFor } = vi;

/** Waits as long as `expect.poll` does: there is no setting for it, and one second is too short on a busy machine. */
vi.waitFor = (check, options = 60_000) => waitFor(check, options);
