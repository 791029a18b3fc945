import type { Socket } from 'node:net';

/**
 * Takes connections, and keeps at most `limit` of them, beside those that must stay. Of too many, the address with the
 * most loses its oldest: whoever only takes up room keeps nobody else out.
 */
export function limit_guests(limit: number, must_stay: (guest: Socket) => boolean) {
  const guests = new Set<Socket>();
  return (added: Socket) => {
    guests.add(added);
    added.once('close', () => guests.delete(added));
    if (guests.size <= limit) return;
    const others = [...guests].filter((guest) => !must_stay(guest));
    const counts = new Map<string | undefined, number>();
    for (const { remoteAddress } of others) counts.set(remoteAddress, (counts.get(remoteAddress) ?? 0) + 1);
    const most = Math.max(...counts.values());
    const oldest = others.find(({ remoteAddress }) => counts.get(remoteAddress) === most);
    if (!oldest) return;
    guests.delete(oldest);
    oldest.destroy();
  };
}
