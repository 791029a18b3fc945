/** Reports carry the server's time, since a child's machine may have any. */
let offset = 0;
let last = 0;
let request: Promise<void> | undefined;

export const server_time = () => Date.now() + offset;

/** As `server_time`, but never the same moment twice. */
export function now() {
  last = Math.max(Date.now(), last + 1);
  return last + offset;
}

/** Asks once per page how far this machine's clock is off; without an answer it is taken as right. */
export function fetch_time_offset(url: string) {
  request ??= fetch(url, { method: 'HEAD', cache: 'no-store' })
    .then(({ headers }) => {
      const date = Date.parse(headers.get('date') ?? '');
      if (date) offset = date - Date.now();
    })
    .catch(() => {});
  return request;
}
