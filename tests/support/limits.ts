/** Milliseconds. They end what hangs, and leave room for a machine with ten times as much to do as it can. */
export const WAIT_LIMIT = Number(process.env.WAIT_LIMIT) || 180_000;
export const TEST_LIMIT = 600_000;
