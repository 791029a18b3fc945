import { program_project } from '#runtime/testing/program_project.ts';
import { block, type TestBlock } from '#vorn/testing';

/** The text of a project with two scenes of one actor each, and WAV files by their names, which are their ids too. */
export function sound_project(scripts: TestBlock[][], files: Record<string, Buffer> = {}, in_next: TestBlock[][] = []) {
  const records = Object.entries(files).map(([id, file]) => {
    return [id, { id, name: id, url: `data:audio/wav;base64,${file.toString('base64')}` }];
  });
  const project = JSON.parse(program_project({ Scene: { Cat: scripts }, Next: { Dog: in_next } }));
  return JSON.stringify({ ...project, audio: Object.fromEntries(records), audio_order: Object.keys(files) });
}

export const on_key = (key: string, ...DO: TestBlock[]) => [
  block('on_keydown', { key_event_type: 'down', key: String(key.toUpperCase().charCodeAt(0)), DO }),
];
