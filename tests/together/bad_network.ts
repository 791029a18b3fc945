import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';

/** A TCP proxy before the services that delays what passes, in order, and cuts it off with what is still under way. */
export async function bad_network(url: string, delay: () => number) {
  const open = new Set<Socket>();
  function pass(from: Socket, to: Socket) {
    let under_way: Promise<unknown> = Promise.resolve();
    const then = (step: () => unknown) => {
      const due = wait(delay());
      under_way = under_way.then(() => due).then(step);
    };
    open.add(from.setNoDelay());
    from.on('data', (data) => then(() => to.write(data)));
    from.on('error', () => {});
    from.on('close', () => {
      open.delete(from);
      then(() => to.destroy());
    });
  }
  const server = createServer((client) => {
    const services = connect(Number(new URL(url).port), '127.0.0.1');
    pass(client, services);
    pass(services, client);
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const cut = () => {
    for (const socket of open) socket.destroy();
  };
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    cut,
    close() {
      server.close();
      cut();
    },
  };
}
