/** Of the segments of a JPEG file, these begin its image; three of the numbers between mean something else. */
const is_frame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

function jpeg_size(file: DataView) {
  for (let at = 2; at + 9 <= file.byteLength && file.getUint8(at) === 0xff; ) {
    if (is_frame(file.getUint8(at + 1))) return { width: file.getUint16(at + 7), height: file.getUint16(at + 5) };
    at += 2 + file.getUint16(at + 2);
  }
  return undefined;
}

function webp_size(file: DataView) {
  const [kind, bits] = [file.getUint32(12), file.getUint32(21, true)];
  const uint24 = (at: number) => file.getUint16(at, true) + (file.getUint8(at + 2) << 16);
  if (kind === 0x56503858) return { width: uint24(24) + 1, height: uint24(27) + 1 };
  if (kind === 0x5650384c) return { width: (bits & 0x3fff) + 1, height: ((bits >>> 14) & 0x3fff) + 1 };
  return { width: file.getUint16(26, true) & 0x3fff, height: file.getUint16(28, true) & 0x3fff };
}

/** The size that a PNG, GIF, JPEG, BMP or WebP file declares: a few kilobytes may ask for gigabytes of pixels. */
export function declared_size({ buffer, byteOffset, byteLength }: Uint8Array) {
  const file = new DataView(buffer, byteOffset, byteLength);
  if (byteLength < 30) return undefined;
  const start = file.getUint32(0);
  if (start === 0x89504e47) return { width: file.getUint32(16), height: file.getUint32(20) };
  if (start === 0x47494638) return { width: file.getUint16(6, true), height: file.getUint16(8, true) };
  if (start === 0x52494646) return webp_size(file);
  if (start >>> 16 === 0x424d) return { width: file.getUint32(18, true), height: Math.abs(file.getInt32(22, true)) };
  return start >>> 16 === 0xffd8 ? jpeg_size(file) : undefined;
}
