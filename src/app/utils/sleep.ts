/** Without a time, it only lets the page take its turn. */
export const sleep = (ms?: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
