/** By the first bytes of a file, read as Latin-1. No type here can run as a script or a page's markup, but SVG. */
const SIGNATURES: [RegExp, string][] = [
  [/^\x89PNG/, 'image/png'],
  [/^\xff\xd8\xff/, 'image/jpeg'],
  [/^GIF8/, 'image/gif'],
  [/^RIFF.{4}WEBP/s, 'image/webp'],
  [/^BM/, 'image/bmp'],
  [/^RIFF.{4}WAVE/s, 'audio/wav'],
  [/^(ID3|\xff[\xe2\xe3\xf2\xf3\xfa\xfb])/, 'audio/mpeg'],
  [/^\xff[\xf0\xf1\xf8\xf9]/, 'audio/aac'],
  [/^OggS/, 'audio/ogg'],
  [/^fLaC/, 'audio/flac'],
  [/^.{4}ftypM4A/s, 'audio/mp4'],
  [/^.{4}ftyp/s, 'video/mp4'],
  [/^.E\xdf\xa3/s, 'video/webm'],
  [/^\s*[[{]/, 'application/json'],
];

/** Also with a long licence before it, in UTF-16, and with a prefix before each name. */
function is_svg(data: Buffer) {
  const start = data.toString('latin1', 0, 65_536).replaceAll('\0', '');
  return /^(\xef\xbb\xbf|\xff\xfe|\xfe\xff)?\s*(<[?!].*)?<(\w+:)?svg[\s>]/s.test(start);
}

/** Images and sounds arrive as bare Base64, so only their content tells what they are. */
export function sniff_media_type(data: Buffer) {
  if (is_svg(data)) return 'image/svg+xml';
  const start = data.toString('latin1', 0, 100);
  return SIGNATURES.find(([signature]) => signature.test(start))?.[1] ?? 'application/octet-stream';
}
