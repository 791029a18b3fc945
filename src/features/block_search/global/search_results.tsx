/*
 * Lists the found rows by scene and entity and lets the user step through the blocks of a row. The
 * list passes through useRemaining, which takes out what has been deleted, and is then cut to the
 * number of rows allowed so far, which grows with scrolling. Pressing a row or its arrows reports
 * an index to the list, which holds the single selection and hands the index back to that row.
 */
import './search_results.css';
import { type UIEvent, useEffect, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { get_style_picture } from '#assets/resources/style_url_registry.ts';
import { DeleteEvent, I, Plyk } from '#plyk';
import { class_names } from '#ui_kit/class_names.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { ThinkingNote } from '#ui_kit/mascot/thinking_note.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { keyword_segments } from './display_text.ts';
import { map_sets, type SearchBlockSet, type SearchScreen, without_blocks } from './screen_list.ts';
import { useSelectedHit } from './use_selected_hit.ts';

/** So many rows are added whenever the end of the list comes near. */
const PAGE = 40;

/** The list without the blocks, actors and scenes that were deleted since the search. */
function useRemaining(found: SearchScreen[]) {
  // The argument counts only when the component mounts, so the results of a new search need a new
  // mount to appear.
  const [list, set_list] = useState(found);
  const actors = useAppSelector(({ theatre_state }) => theatre_state.actors);
  const scenes = useAppSelector(({ theatre_state }) => theatre_state.scenes);
  useEffect(() => {
    // Kept in a variable so that the listener is taken off the same workspace it was added to,
    // even if the main one has changed since.
    const workspace = Plyk.mainWorkspace;
    const listener = workspace?.add_event_listener(I.BlockEventType.DELETE, (event) => {
      // The entity is looked up when the event comes, not when the listener is made, because the
      // user may have moved to another one in between.
      const { current_entity } = app_store.get_state().theatre_state;
      // The listener is made once, so it works on the latest list through the updater; `list`
      // itself would be the one from the first render.
      if (event instanceof DeleteEvent) set_list((before) => without_blocks(before, current_entity, event.ids));
    });
    return () => listener && workspace?.remove_event_listener(I.BlockEventType.DELETE, listener);
  }, []);
  // Filtered at each render and not in the state, so these rows are only held back and show again
  // if the id returns.
  return map_sets(list, (sets) => sets.filter(({ entity_id }) => entity_id in actors || entity_id in scenes));
}

export function SearchResults({ keyword, screen_list }: { keyword: string; screen_list: SearchScreen[] }) {
  const text = useText();
  const remaining = useRemaining(screen_list);
  const [selected, select] = useSelectedHit();
  const [row_count, set_row_count] = useState(PAGE);
  // Stands below the hooks, since React needs the same hooks in each render.
  if (remaining.length === 0) {
    return <ThinkingNote>{text('blockly/block_global_search/result_not_found_tip')}</ThinkingNote>;
  }

  // Counts down while map_sets goes through the cards in order. With 40 rows allowed and cards of
  // 30 and 25, the first shows 30 and the second 10. Later cards get none, so they and their
  // headings drop out.
  let room = row_count;
  const shown = map_sets(remaining, (sets) => {
    const fitting = sets.slice(0, room);
    room -= fitting.length;
    // The set objects themselves are passed on, not copies, because the selected row is recognised
    // by identity.
    return fitting;
  });
  const show_more = ({ currentTarget: { scrollTop, clientHeight, scrollHeight } }: UIEvent) => {
    // Room left over means that all rows are shown already. Otherwise a page is added once less
    // than one height of the view remains below: with a view of 500 and a content of 1600, from a
    // scroll position above 600. Several events before the next render add only one page, as they
    // all start from the same row_count.
    if (room === 0 && scrollTop + 2 * clientHeight > scrollHeight) set_row_count(row_count + PAGE);
  };
  return (
    <div className="global-search-results" onScroll={show_more}>
      {shown.map(({ screen_id, screen_name, entities }) => (
        <section key={screen_id}>
          <h3>{screen_name}</h3>
          {entities.map(({ entity_id, entity_name, entity_style_id, block_sets }) => (
            <div key={entity_id} className="global-search-card">
              <h4>
                <img src={get_style_picture(entity_style_id)} alt="" />
                <span>{entity_name}</span>
              </h4>
              {block_sets.map((set) => (
                <ResultRow
                  key={set.cur_display_text}
                  set={set}
                  keyword={keyword}
                  cur_index={selected?.set === set ? selected.cur_index : undefined}
                  go_to={(cur_index) => select({ set, cur_index })}
                />
              ))}
            </div>
          ))}
        </section>
      ))}
    </div>
  );
}

type RowProps = {
  set: SearchBlockSet;
  keyword: string;
  /** Which of its blocks is looked at, while the row is selected. */
  cur_index: number | undefined;
  /**
   * The index is a place in `set.block_ids`.
   */
  go_to(index: number): void;
};

function ResultRow({ set, keyword, cur_index, go_to }: RowProps) {
  const text = useText();
  const total = set.block_ids.length;
  // A row not yet selected starts at its first block. After that the steps go round: with 3
  // blocks, back from 0 gives (0 - 1 + 3) % 3 = 2, and on from 2 gives 0. Adding the total keeps
  // the remainder from being negative.
  const step = (by: number) => go_to(cur_index === undefined ? 0 : (cur_index + by + total) % total);
  // These appear only in a selected row with more than one block; otherwise the row shows its
  // total instead.
  const step_button = (by: number, name: string, icon: string) => (
    <button type="button" aria-label={text(`blockly/block_global_search/${name}`)} {...on_each_press(() => step(by))}>
      <Icon id={icon} size={16} />
    </button>
  );
  return (
    <div className={class_names('global-search-row', cur_index !== undefined && 'selected')}>
      <button
        type="button"
        className="global-search-block"
        aria-current={cur_index !== undefined}
        {...on_each_press(() => step(1))}
      >
        <span style={{ background: set.bg_color }}>
          {keyword_segments(set.cur_display_text, keyword).map(({ value, highlight }, index) =>
            // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text
            highlight ? <mark key={index}>{value}</mark> : value,
          )}
        </span>
      </button>
      {cur_index !== undefined && total > 1 ? (
        <span className="global-search-counter">
          {step_button(-1, 'previous', '#iconjimushangyige')}
          {cur_index + 1}/{total}
          {step_button(1, 'next', '#iconjimuxiayige')}
        </span>
      ) : (
        <span className="global-search-counter">
          {total}
          {text('blockly/block_global_search/block_count')}
        </span>
      )}
    </div>
  );
}
