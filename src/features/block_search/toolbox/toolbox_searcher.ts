import { in_slices } from '#app/utils/in_slices.ts';
import { SearchWorkerClient } from '../search_worker_client.ts';
import { BlockKeywordDict } from './block_keyword_dict.ts';
import type { BlockKeywords, ToolboxSearchHit } from './match_blocks.ts';
import { list_searchable_blocks, type SearchableBlock } from './searchable_blocks.ts';

export type FoundBlock = { element: Element; is_switched_off: boolean };

type Reading = { blocks: SearchableBlock[]; keywords: Promise<BlockKeywords[] | undefined>; ended: AbortController };

/** Finds blocks of the toolbox by their words, in one language. */
export class ToolboxSearcher {
  private readonly dict = new BlockKeywordDict();
  private readonly worker = new SearchWorkerClient<BlockKeywords[], ToolboxSearchHit>(
    () => new Worker(new URL('./toolbox_search_worker.ts', import.meta.url), { type: 'module' }),
  );
  private reading: Reading | undefined;

  /** Reads the blocks as they are now: their menus show the project. */
  update(): Reading {
    this.reading?.ended.abort();
    const ended = new AbortController();
    const blocks = list_searchable_blocks();
    const xml_texts = blocks.map(({ xml }) => xml);
    this.reading = { blocks, keywords: this.dict.read(xml_texts, ended.signal), ended };
    return this.reading;
  }

  /** Nothing when the blocks were read again, or the search was closed, meanwhile. */
  async search(keyword: string): Promise<FoundBlock[] | undefined> {
    const { blocks, keywords, ended } = this.reading ?? this.update();
    const data = await keywords;
    const hits = data && !ended.signal.aborted ? await this.worker.search(data, keyword) : [];
    const found: FoundBlock[] = [];
    const make_element = ({ index, field_data }: ToolboxSearchHit) => {
      const block = blocks[index];
      if (block) found.push({ ...block, element: this.dict.with_options(block.xml, field_data) });
    };
    return (await in_slices(hits, make_element, ended.signal)) ? found : undefined;
  }

  /** Ends the worker until the next search. */
  rest() {
    this.reading?.ended.abort();
    this.reading = undefined;
    this.worker.terminate();
  }

  dispose() {
    this.rest();
    this.dict.dispose();
  }
}
