function read(file: Blob, how: 'readAsDataURL' | 'readAsText') {
  return new Promise<string | null>((done) => {
    const reader = new FileReader();
    reader.onloadend = () => done(reader.result as string | null);
    reader[how](file);
  });
}

export async function read_as_data_url(file: Blob) {
  const url = await read(file, 'readAsDataURL');
  if (!url) throw new Error('The file cannot be read.');
  return url;
}

/** A file that cannot be read gives the empty text. */
export const read_as_text = async (file: Blob) => (await read(file, 'readAsText')) ?? '';

export function data_url_to_blob(data_url: string, type = '', size = 512) {
  const bytes = atob(data_url.replace(/^data:.*?base64,/, ''));
  const slices: Uint8Array<ArrayBuffer>[] = [];
  for (let at = 0; at < bytes.length; at += size)
    slices.push(Uint8Array.from(bytes.slice(at, at + size), (sign) => sign.charCodeAt(0)));
  return new Blob(slices, { type });
}
