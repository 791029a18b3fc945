import { open_document } from '../open_document.ts';
import type { AudioRecord } from '../project_document.ts';
import { apply_ops, insert, move, remove, set } from './doc_ops.ts';

export const audio = {
  /** The document holds the sound's URL only, never its data. */
  add_audio(sound: Omit<AudioRecord, 'url'>) {
    apply_ops(
      insert(['audio', sound.id], { ...sound, url: '' }),
      insert(['audio_order', open_document().audio_order.length], sound.id),
    );
  },

  set_audio_order(from: number, to: number) {
    apply_ops(move(['audio_order', from], ['audio_order', to]));
  },

  set_audio<K extends keyof AudioRecord>(sound_id: string, key: K, value: AudioRecord[K]) {
    apply_ops(set(['audio', sound_id, key], value));
  },

  remove_audio(sound_id: string) {
    const index = open_document().audio_order?.indexOf(sound_id) ?? -1;
    if (index >= 0) apply_ops(remove(['audio_order', index]), remove(['audio', sound_id]));
  },
};
