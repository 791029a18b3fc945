const [RIFF, FMT, XING, INFO] = [0x52494646, 0x666d7420, 0x58696e67, 0x496e666f];

/** Of MP3 files, in Hz and in kbit/s: of version 1, and of the later ones, which are for speech. */
const SAMPLE_RATES = [44_100, 48_000, 32_000];
const BIT_RATES = [32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
const LOW_BIT_RATES = [8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160];

/** Of an MP3 file without its tags, which begins with a frame. */
function mp3_length(file: DataView, size: number) {
  const frame = file.getUint32(0);
  const bits = (at: number, count: number) => (frame >>> at) & (2 ** count - 1);
  const [version, layer] = [bits(19, 2), bits(17, 2)];
  if (bits(21, 11) !== 0x7ff || version === 1 || layer !== 1) return undefined;
  const is_first = version === 3;
  const is_mono = bits(6, 2) === 3;
  const count_at = 4 + (is_first ? (is_mono ? 17 : 32) : is_mono ? 9 : 17);
  if ([XING, INFO].includes(file.getUint32(count_at)) && file.getUint32(count_at + 4) & 1) {
    const sample_rate = (SAMPLE_RATES[bits(10, 2)] ?? 0) / (is_first ? 1 : version === 2 ? 2 : 4);
    return (file.getUint32(count_at + 8) * (is_first ? 1152 : 576)) / sample_rate;
  }
  return size / (125 * ((is_first ? BIT_RATES : LOW_BIT_RATES)[bits(12, 4) - 1] ?? 0));
}

/** Seconds, as a WAV or MP3 file says. To ask the browser takes many times as long as to decode a short sound. */
export function declared_length(data_url: string) {
  const start = data_url.indexOf(',') + 1;
  const size = ((data_url.length - start) / 4) * 3;
  function read(at: number) {
    const letters = start + Math.floor(at / 3) * 4;
    const bytes = atob(data_url.slice(letters, letters + 80)).slice(at % 3);
    return new DataView(Uint8Array.from(bytes, (letter) => letter.charCodeAt(0)).buffer);
  }
  const file = read(0);
  if (file.getUint32(0) === RIFF) return file.getUint32(12) === FMT ? size / file.getUint32(28, true) : undefined;
  const has_tags = file.getUint32(0) >>> 8 === 0x494433;
  const tags = has_tags ? [6, 7, 8, 9].reduce((sum, at) => sum * 128 + file.getUint8(at), 0) + 10 : 0;
  return tags + 60 < size ? mp3_length(read(tags), size - tags) : undefined;
}
