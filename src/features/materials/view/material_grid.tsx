/*
 * Shows the list in the dialog state, themes or materials, drawing it a few tiles per frame. Once
 * all entries are drawn, the scroll position decides whether the list controller is asked for the
 * next page, and a longer list starts the drawing again from where it stood. The mall's lists and
 * the library's part ways in Tiles; the library's add running uploads, subtitles and the upload
 * tile.
 */
import './material_grid.css';
import { useCallback, useEffect, useRef, useState } from 'react';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { is_near_bottom } from '#app/utils/elements.ts';
import velmora_think from '#ui_kit/mascot/velmora_think.svg';
import { useText } from '#ui_kit/use_text.ts';
import { type DialogState, is_mall, is_search_result, is_theme_list, shown_group } from '../dialog/dialog_store.ts';
import { material_display_name } from '../material_item.ts';
import { is_group_category, type MaterialItem } from '../material_library.ts';
import { FilterBars } from './filter_bars.tsx';
import { LibraryTile } from './library_tile.tsx';
import { MallTile, ThemeTile } from './mall_tiles.tsx';
import { Spinner } from './material_preview.tsx';
import { useDialogState, useSession } from './session_context.ts';
import { UploadTile } from './upload_tile.tsx';

/** About a row: a whole page in one frame would halt the scrolling. */
const TILES_PER_FRAME = 8;

/**
 * A missing list means that it is still loading, an empty one that there is nothing in it. The
 * grid tells its spinner from its empty message by this.
 */
const listed_entries = (state: DialogState) => (is_theme_list(state) ? state.themes : state.material_items);

/** How many of the listed tiles are drawn by now. */
function useDrawnCount(total: number) {
  // Holds what earlier frames have finished; the count is one step ahead. For 20 tiles it goes 8,
  // 16, 20: each frame stores the count just drawn, and the next render adds 8 until the total
  // caps it.
  const [drawn, set_drawn] = useState(0);
  const count = Math.min(drawn + TILES_PER_FRAME, total);
  useEffect(() => {
    // A total of 0, as while a list loads, winds the count back, so the next list begins with 8
    // tiles again and not with as many as the last one had.
    if (count === 0) return set_drawn(0);
    const frame = requestAnimationFrame(() => set_drawn(count));
    return () => cancelAnimationFrame(frame);
  }, [count]);
  return count;
}

/** The dialog's content: the bars of the shown list, and its tiles, which load as they are scrolled to. */
export function MaterialGrid() {
  const { list } = useSession();
  const entries = useDialogState(listed_entries);
  const count = useDrawnCount(entries?.length ?? 0);
  // While loading, 0 is compared with undefined, so a missing list does not pass for drawn. An
  // empty one does, as 0 equals 0.
  const is_drawn = count === entries?.length;
  const scroller = useRef<HTMLDivElement>(null);
  // Waits for the last tile: with 8 of 40 in place the bottom would seem near and the next page
  // would be asked for too early. Repeated calls near the bottom are not held back here.
  const check_end = useCallback(() => {
    if (is_drawn && scroller.current && is_near_bottom(scroller.current)) void list.set_page();
  }, [list, is_drawn]);

  // A list that does not fill the view goes on loading until it does.
  useEffect(() => {
    // Runs for new entries and also when the last tile is drawn, since check_end changes with
    // is_drawn. While there is no list, the view goes back to the top for the next one.
    if (entries) check_end();
    else scroller.current?.scrollTo(0, 0);
    window.addEventListener('resize', check_end);
    return () => window.removeEventListener('resize', check_end);
  }, [entries, check_end]);

  return (
    <section className="material-content">
      <FilterBars />
      <div ref={scroller} className="material-scroller" onScroll={check_end}>
        {entries ? <Tiles count={count} /> : <Loading />}
      </div>
    </section>
  );
}

function Loading() {
  const text = useText();
  return (
    <div className="material-message loading">
      <Spinner />
      {text('material_dialog/content/loading')}
    </div>
  );
}

/**
 * The order matters: a search without results gets the search message in the mall too. The offline
 * text is for categories that are not groups.
 */
function empty_message(state: DialogState) {
  if (is_search_result(state) || state.current_keyword) return 'no_search_result';
  if (is_mall(state)) return 'no_mall_material';
  return is_desktop_offline_mode() && !is_group_category(state.chosen_category) ? 'no_material_offline' : 'no_material';
}

function Empty() {
  const text = useText();
  const message = useDialogState(empty_message);
  return (
    <div className="material-message">
      <img src={velmora_think} width={88} alt="" />
      {text(`material_dialog/content/${message}`)}
    </div>
  );
}

function Tiles({ count }: { count: number }) {
  // Cut after the selection, not within it: slice makes a new array each time, so a selector that
  // did it would return a different value at every call.
  const themes = useDialogState((state) => state.themes)?.slice(0, count);
  const items = useDialogState((state) => state.material_items)?.slice(0, count) ?? [];
  // This hook has to stay above every return, so that each render calls the same hooks in the same
  // order.
  if (!useDialogState(is_mall)) return <LibraryTiles items={items} />;
  if (items.length === 0 && !themes?.length) return <Empty />;
  return (
    <ul className="material-tiles">
      {themes?.map((theme) => (
        <ThemeTile key={theme.id} theme={theme} />
      ))}
      {items.map((item) => (
        <MallTile key={item.id} item={item} />
      ))}
    </ul>
  );
}

/** Materials of lessons stand under their subtitles, in the order of each one's first material. */
function to_sections(items: MaterialItem[], is_search: boolean) {
  const has_titles = !is_search && items[0]?.subtitle && items[0].subtitle !== '{}';
  // Even an empty list gives one untitled section, which is what lets the upload tile appear in an
  // empty group.
  if (!has_titles) return [{ title: '', items }];
  // A Set keeps the order of insertion: subtitles A, B, A give section A with two items, then B
  // with one.
  const titles = new Set(items.map(({ subtitle }) => subtitle));
  return [...titles].map((title) => ({ title, items: items.filter(({ subtitle }) => subtitle === title) }));
}

function LibraryTiles({ items }: { items: MaterialItem[] }) {
  const is_search = useDialogState(is_search_result);
  const can_upload = useDialogState((state) => is_group_category(state.chosen_category) && !state.is_painter);
  const group_id = useDialogState((state) => shown_group(state)?.id);
  // Only uploads into the shown group are listed here; those into other groups go on unseen.
  const uploads = useDialogState((state) => state.uploading_items).filter((upload) => upload.group_id === group_id);
  // The placeholders come first and are not part of the drawn count, so they are there at once.
  const shown = [...uploads.map(({ placeholder }) => placeholder), ...items];
  return (
    <>
      {to_sections(shown, is_search).map((section) => (
        <div key={section.title}>
          {section.title && <h3>{material_display_name(section.title)}</h3>}
          <ul className="material-tiles">
            {can_upload && <UploadTile />}
            {section.items.map((item) => (
              <LibraryTile key={item.id} item={item} />
            ))}
          </ul>
        </div>
      ))}
      {shown.length === 0 && <Empty />}
    </>
  );
}
