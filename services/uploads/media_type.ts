/** By the first bytes of a file, read as Latin-1. No type here can run as a script or a page's markup, but SVG. */
const SIGNATURES: [RegExp, string][] = [
  [/^\x89PNG/, 'image/png'],
  [/^\xff\xd8\xff/, 'image/jpeg'],
  [/^GIF8/, 'image/gif'],
  [/^RIFF.{4}WEBP/s, 'image/webp'],
  [/^BM/, 'image/bmp'],
  [/^(\xef\xbb\xbf)?\s*(<[?!].*)?<svg[\s>]/s, 'image/svg+xml'],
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

/** Images and sounds arrive as bare Base64, so only their content tells what they are. */
export function sniff_media_type(data: Buffer) {
  const start = data.toString('latin1', 0, 8192);
  return SIGNATURES.find(([signature]) => signature.test(start))?.[1] ?? 'application/octet-stream';
}
