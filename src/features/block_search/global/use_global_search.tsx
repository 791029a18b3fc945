import { type ReactElement, useEffect, useRef, useState } from 'react';
import { report_click, report_global_search } from '#app/reports/analytics.ts';
import { tell_failure } from '../tell_failure.ts';
import type { GlobalBlockSearcher } from './global_block_searcher.ts';

/** Ms of rest after which what was typed is searched. */
const TYPING_PAUSE = 1000;

/** Runs the searches of one panel; only the latest one counts. Their code is loaded with the first. */
export function useGlobalSearch() {
  const [outcome, set_outcome] = useState<'searching' | ReactElement>();
  const kept = useRef<{ searcher?: GlobalBlockSearcher; running?: AbortController; timer?: number }>({}).current;

  const interrupt = () => {
    clearTimeout(kept.timer);
    kept.running?.abort();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: what it ends is in a ref
  useEffect(
    () => () => {
      interrupt();
      kept.searcher?.dispose();
    },
    [],
  );

  const search = async (keyword: string) => {
    interrupt();
    if (!keyword.trim()) return set_outcome(undefined);
    kept.running = new AbortController();
    const { signal } = kept.running;
    report_click('全局搜索-搜索次数');
    report_global_search(keyword);
    set_outcome('searching');
    try {
      const [{ GlobalBlockSearcher }, { SearchResults }] = await Promise.all([
        import('./global_block_searcher.ts'),
        import('./search_results.tsx'),
      ]);
      if (signal.aborted) return;
      kept.searcher ??= new GlobalBlockSearcher();
      const screen_list = await kept.searcher.search(keyword, signal);
      if (screen_list)
        set_outcome(<SearchResults key={performance.now()} keyword={keyword} screen_list={screen_list} />);
    } catch (error) {
      tell_failure(error);
      set_outcome(undefined);
    }
  };

  const search_after_pause = (keyword: string) => {
    clearTimeout(kept.timer);
    if (keyword.trim()) kept.timer = window.setTimeout(search, TYPING_PAUSE, keyword);
    else void search(keyword);
  };

  return { outcome, search, search_after_pause };
}
