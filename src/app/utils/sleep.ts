/** Without a time, it only lets the page take its turn. That takes no timer: one of a hidden window may wait a minute. */
export const sleep = (ms?: number) =>
  new Promise<void>((resolve) => {
    if (ms !== undefined) {
      setTimeout(resolve, ms);
      return;
    }
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });
