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

/** A text without the header of a data URL counts as Base64, too. */
export function data_url_to_blob(data_url: string, type = /^data:([^;,]*)/.exec(data_url)?.[1]) {
  const binary = atob(data_url.replace(/^data:.*?base64,/, ''));
  const bytes = new Uint8Array(binary.length);
  for (let i = 0; i < bytes.length; i++) bytes[i] = binary.charCodeAt(i); // much quicker than `Uint8Array.from`
  return new Blob([bytes], { type });
}
