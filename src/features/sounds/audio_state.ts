import { create_action, create_reducer } from '#app/store/actions.ts';

/** A sound of the project as the panel lists it. */
export type AudioEntry = {
  id: string;
  name: string;
  playback_rate: number;
  volume: number;
  effects: string[];
  loaded: 'loading' | 'loaded';
  is_playing: boolean;
  /** Seconds, once known. */
  duration?: number;
};
type AudioState = Record<string, AudioEntry>;

export const action_add_audio = create_action<AudioEntry>('tavlon/audio/add_audio');
/** All sounds of a project at once: each change copies the list. */
export const action_add_audios = create_action<AudioEntry[]>('tavlon/audio/add_audios');
export const action_clear_audios = create_action('tavlon/audio/clear_aduios');
export const action_remove_audio = create_action<string>('tavlon/audio/remove_audios');
export const action_set_volume = create_action<{ audio_id: string; volume?: number }>('tavlon/audio/set_audio_volume');
export const action_set_playback_rate = create_action<{ audio_id: string; playback_rate?: number }>(
  'tavlon/audio/set_audio_playback_rate',
);
export const action_rename_audio = create_action<{ audio_id: string; audio_name: string }>('tavlon/audio/rename_audio');
export const action_set_loaded = create_action<string>('tavlon/audio/set_loaded');
export const action_set_play_state = create_action<{ audio_id: string; is_playing: boolean }>('tavlon/audio/set_play');
export const action_set_duration = create_action<{ audio_id: string; duration: number }>('tavlon/audio/set_duration');

function change(state: AudioState, id: string, changes: (entry: AudioEntry) => Partial<AudioEntry>): AudioState {
  const entry = state[id];
  return entry ? { ...state, [id]: { ...entry, ...changes(entry) } } : state;
}

/** The sounds of the project, by id. */
export const audio_state = create_reducer<AudioState>({}, (on) => {
  on(action_add_audio, (state, entry) => ({ ...state, [entry.id]: entry }));
  on(action_add_audios, (state, entries) => ({
    ...state,
    ...Object.fromEntries(entries.map((entry) => [entry.id, entry])),
  }));
  on(action_clear_audios, () => ({}));
  on(action_remove_audio, (state, id) => {
    const { [id]: _, ...others } = state;
    return others;
  });
  on(action_set_volume, (state, { audio_id, volume }) =>
    change(state, audio_id, (entry) => ({ volume: volume ?? entry.volume })),
  );
  on(action_set_playback_rate, (state, { audio_id, playback_rate }) =>
    change(state, audio_id, (entry) => ({ playback_rate: playback_rate || entry.playback_rate })),
  );
  on(action_rename_audio, (state, { audio_id, audio_name }) =>
    change(state, audio_id, (entry) => ({ name: audio_name || entry.name })),
  );
  on(action_set_loaded, (state, id) => change(state, id, () => ({ loaded: 'loaded' })));
  on(action_set_play_state, (state, { audio_id, is_playing }) => change(state, audio_id, () => ({ is_playing })));
  on(action_set_duration, (state, { audio_id, duration }) => change(state, audio_id, () => ({ duration })));
});
