import { get_language } from '#app/i18n/i18n_core.ts';

type FrameNames = string | string[];

/** What the project takes of a material of the library. */
export type LibraryItem = {
  name: string;
  en_name?: string;
  tw_name?: string;
  /** The URL of the image, or of each frame. */
  preview: string | string[];
  /** Names of the frames: a list or its JSON text. */
  set_names?: FrameNames;
  en_set_names?: FrameNames;
  tw_set_names?: FrameNames;
};

export type MaterialFrame = { name: string; url: string };

/** The material's name and its frames in the language of the editor; what is not translated keeps its own name. */
export function frames_of_material(item: LibraryItem): { name: string; frames: MaterialFrame[] } {
  const language = get_language();
  // The library has no French names, and shows the English ones in their place.
  const en = { name: item.en_name, set_names: item.en_set_names };
  const translated = { en, fr: en, tw: { name: item.tw_name, set_names: item.tw_set_names } }[language];
  const name = translated?.name || item.name;
  const frame_names = as_list(translated?.set_names || item.set_names);
  return {
    name,
    frames: [item.preview].flat().map((url, i) => ({ name: frame_names ? frame_names[i] || item.name : name, url })),
  };
}

function as_list(names: FrameNames | undefined): string[] | undefined {
  if (typeof names !== 'string') return names;
  try {
    const list: unknown = JSON.parse(names);
    return Array.isArray(list) ? list.map(String) : undefined;
  } catch {
    return undefined;
  }
}
