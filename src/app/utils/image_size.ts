/** Of the segments of a JPEG file, these begin its image; three of the numbers between mean something else. */
const is_frame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

function jpeg_size(file: DataView) {
  for (let at = 2; at + 9 <= file.byteLength && file.getUint8(at) === 0xff; ) {
    if (is_frame(file.getUint8(at + 1))) return { width: file.getUint16(at + 7), height: file.getUint16(at + 5) };
    at += 2 + file.getUint16(at + 2);
  }
  return undefined;
}

/** The size that a PNG, GIF or JPEG file declares: a few kilobytes may ask for gigabytes of pixels. */
export function declared_size({ buffer, byteOffset, byteLength }: Uint8Array) {
  const file = new DataView(buffer, byteOffset, byteLength);
  if (byteLength < 24) return undefined;
  const start = file.getUint32(0);
  if (start === 0x89504e47) return { width: file.getUint32(16), height: file.getUint32(20) };
  if (start === 0x47494638) return { width: file.getUint16(6, true), height: file.getUint16(8, true) };
  return start >>> 16 === 0xffd8 ? jpeg_size(file) : undefined;
}
