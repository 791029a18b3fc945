/** The whole file, or the part that a `Range` header asks for: media elements cannot seek without it. */
export function file_response(data: Buffer, range: string | null, file_headers: Record<string, string>) {
  const headers = { ...file_headers, 'accept-ranges': 'bytes' };
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? [];
  if (!from && !to) return new Response(new Uint8Array(data), { headers });
  const size = data.length;
  const first = from ? Number(from) : Math.max(size - Number(to), 0);
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1;
  if (first > last) return new Response(null, { status: 416, headers: { 'content-range': `bytes */${size}` } });
  return new Response(new Uint8Array(data.subarray(first, last + 1)), {
    status: 206,
    headers: { ...headers, 'content-range': `bytes ${first}-${last}/${size}` },
  });
}
