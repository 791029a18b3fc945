/*
 * Finds the blocks whose text contains a keyword and returns them grouped by scene and entity. A
 * search collects the scripts of the open document, has the manager turn them into candidates,
 * sends their texts to a worker and picks the hits by the places that come back. Manager and texts
 * are kept between searches, so unchanged scripts are not read again. The owner has to call
 * dispose, which ends the worker and the manager's workspace.
 */
import { app_store } from '#app/store/app_store.ts';
import { open_document } from '#document/open_document.ts';
import { type BlockDataJson, Plyk } from '#plyk';
import { SearchWorkerClient } from '../search_worker_client.ts';
import { type CandidateBlock, CandidateBlocksManager } from './candidate_blocks.ts';
import { to_match_text } from './display_text.ts';
import { make_screen_list, type SearchScreen } from './screen_list.ts';

/** What the menus of blocks may name, by id. */
function project_names() {
  const { theatre, variables, audio } = open_document();
  const { actors, groups, styles, videos, scenes } = theatre;
  const named = [actors, groups, styles, videos, variables, audio].flatMap((records) => Object.entries(records));
  // Scenes go by screen_name, the others by name. If an id occurred twice, the later entry would
  // win.
  return new Map<string, string>([
    ['__self', Plyk.Msg.SELF ?? ''],
    ...[...named, ...app_store.get_state().midi_state.midis].map(([id, { name }]) => [id, name] as const),
    ...Object.entries(scenes).map(([id, { screen_name }]) => [id, screen_name] as const),
  ]);
}

function project_scripts(is_in_class: boolean) {
  const { scenes, actors } = open_document().theatre;
  // Only an explicit false hides an actor from the class; one without the setting stays.
  const shown = Object.values(actors).filter((actor) => !is_in_class || actor.editable_in_tuition_mode !== false);
  const scripts = new Map<string, BlockDataJson>();
  for (const { id, block_data_json } of [...Object.values(scenes), ...shown]) {
    if (block_data_json) scripts.set(id, block_data_json);
  }
  return scripts;
}

/** Finds blocks by their text in all scenes and actors, for one project, language and teaching mode. */
export class GlobalBlockSearcher {
  private readonly worker = new SearchWorkerClient<string[], number>(
    () => new Worker(new URL('./global_search_worker.ts', import.meta.url), { type: 'module' }),
  );
  /**
   * Keyed by the list itself, which stays the same object until a script changes, so the texts are
   * taken out once per list.
   */
  private readonly texts = new WeakMap<CandidateBlock[], string[]>();
  private read: { names_key: string; manager: CandidateBlocksManager } | undefined;

  /** Nothing when `signal` has ended the search. */
  async search(keyword: string, signal: AbortSignal): Promise<SearchScreen[] | undefined> {
    const is_in_class = app_store.get_state().switch_mode_dialog_states.current_mode === 'student';
    const blocks = await this.get_manager(is_in_class).preprocess(project_scripts(is_in_class), signal);
    if (!blocks) return undefined;
    const texts = this.texts.get(blocks) ?? blocks.map(({ text_to_be_matched }) => text_to_be_matched);
    this.texts.set(blocks, texts);
    const places = await this.worker.search(texts, to_match_text(keyword));
    // The worker is not given the signal, so the search may have been ended while its answer was
    // awaited.
    if (signal.aborted) return undefined;
    // Places are indexes into `blocks`, which is why the texts must keep its order and length.
    const hits = places.flatMap((place) => blocks[place] ?? []);
    return make_screen_list(hits, open_document().theatre, app_store.get_state().theatre_state);
  }

  dispose() {
    this.worker.terminate();
    this.read?.manager.dispose();
  }

  /** A new name changes the text of blocks whose records stay the same. */
  private get_manager(is_in_class: boolean) {
    const names = project_names();
    // A Map would turn into '{}' as JSON, so its entries are spread first.
    const names_key = JSON.stringify([...names]);
    if (this.read?.names_key !== names_key) {
      // Renaming 'speed' to 'pace' leaves the stored records alone but not the text '[speed]', so
      // everything is read again by a new manager.
      this.read?.manager.dispose();
      this.read = { names_key, manager: new CandidateBlocksManager(names, is_in_class) };
    }
    return this.read.manager;
  }
}
