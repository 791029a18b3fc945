/** What a chosen file must be to become a clip. */
import { BlobSource, Input, MP4 } from 'mediabunny';
import { is_identifier_name, keep_cjk_alnum_space } from '#document/naming/name_rules.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';

const MAX_FILE_SIZE = 20 * 1024 * 1024;

export type ProbeResult = { width: number; height: number; duration: number };
export type VideoRefusal = 'file_format_error' | 'file_origin_type_error' | 'coding_error' | 'upload_file_size_limit';

/** Reads the codec from the track's sample entry: the brands of an MP4 file need not name it. */
export async function probe_video(file: Blob): Promise<ProbeResult | VideoRefusal> {
  if (file.type !== 'video/mp4') return 'file_format_error';
  const input = new Input({ source: new BlobSource(file), formats: [MP4] });
  try {
    const track = await input.getPrimaryVideoTrack();
    if (!track) return 'file_origin_type_error';
    if ((await track.getCodec()) !== 'avc') return 'coding_error';
    if (file.size > MAX_FILE_SIZE) return 'upload_file_size_limit';
    const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()];
    return { width, height, duration: await track.computeDuration() };
  } catch {
    return 'file_origin_type_error';
  } finally {
    input.dispose();
  }
}

/** `default_name` stands in for an empty name, and in front of one that is no identifier. */
export function default_video_name(file_name: string, default_name: string) {
  const name = keep_cjk_alnum_space(file_name.split('.').slice(0, -1).join('')).slice(0, MAX_NAME_LENGTH);
  return is_identifier_name(name) ? name : default_name + name;
}
