import { CollElementType } from '../collaboration_terms.ts';
import type { CollUserState } from '../project_document.ts';

const { Entity, Scene, Style, Audio, Midi, Video, Variable, PropertiesPanel } = CollElementType;

const nowhere = (keys: string[]): CollUserState => Object.fromEntries(keys.map((key) => [key, '']));

export const default_user_state = nowhere([...Object.values(CollElementType), 'current_scene_style']);

const IN_PANELS = [Audio, Midi, Video, Variable, PropertiesPanel];

/** What a user leaves when they pick an element of a kind. */
const left_for: Partial<Record<CollElementType, string[]>> = {
  [Entity]: [Variable, Video, PropertiesPanel],
  [Scene]: Object.keys(default_user_state).filter((key) => key !== Style),
  [Audio]: IN_PANELS,
  [Midi]: IN_PANELS,
  [Video]: IN_PANELS,
  [Variable]: IN_PANELS,
};

/** A user's record after they have picked an element; the empty text picks none. */
export const build_user_state = (state: CollUserState, kind: CollElementType, id: string): CollUserState => ({
  ...state,
  ...nowhere(left_for[kind] ?? []),
  [kind]: id,
  ...(kind === Scene && { [Entity]: id }),
});
