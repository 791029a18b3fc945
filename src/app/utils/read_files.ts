const read = (file: Blob, way: 'readAsDataURL' | 'readAsText') =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader[way](file);
  });

export const read_as_data_url = (file: Blob) => read(file, 'readAsDataURL');

/** Also of UTF-16, which `text()` does not know. A file that cannot be read gives the empty text. */
export const read_as_text = (file: Blob) => read(file, 'readAsText').catch(() => '');

/** A text without the header of a data URL counts as Base64, too. */
export function data_url_to_blob(data_url: string, type = /^data:([^;,]*)/.exec(data_url)?.[1]) {
  const binary = atob(data_url.replace(/^data:.*?base64,/, ''));
  const bytes = new Uint8Array(binary.length);
  for (let i = 0; i < bytes.length; i++) bytes[i] = binary.charCodeAt(i); // much quicker than `Uint8Array.from`
  return new Blob([bytes], { type });
}
