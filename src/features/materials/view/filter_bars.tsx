import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { useText } from '#ui_kit/use_text.ts';
import { is_filtered_by_type, is_mall, is_search_result, is_theme_list } from '../dialog/dialog_store.ts';
import { material_display_name } from '../material_item.ts';
import type { MallSort } from '../material_library.ts';
import { Chips } from './chips.tsx';
import { useDialogState, useSession } from './session_context.ts';

const type_filters: [number, string][] = [
  [0, 'material_dialog/all'],
  [1, 'material_dialog/actor'],
  [2, 'material_dialog/background'],
  [3, 'material_dialog/audio'],
];

const sorts: [MallSort, string][] = [
  ['LATEST_ONLINE', 'material_dialog/content/latest_online'],
  ['MOST_COLLECTED', 'material_dialog/content/most_collected'],
];

/** What the shown list can be narrowed and ordered by. */
export function FilterBars() {
  const has_types = useDialogState(is_filtered_by_type) && !is_desktop_offline_mode();
  const has_order = useDialogState((state) => is_mall(state) && !is_search_result(state));
  if (useDialogState(is_theme_list) || !(has_types || has_order)) return null;
  return (
    <div className="material-bars">
      <ThemePath />
      {has_types && <TypeFilter />}
      {has_order && <MallOrder />}
    </div>
  );
}

function ThemePath() {
  const text = useText();
  const { list } = useSession();
  const theme = useDialogState((state) => state.chosen_theme);
  if (!theme) return null;
  return (
    <div className="material-theme-path">
      <button type="button" onClick={() => list.choose_theme()}>
        {text('material_dialog/theme')}
      </button>
      -<b>{material_display_name(theme.name)}</b>
    </div>
  );
}

function TypeFilter() {
  const { list } = useSession();
  const is_painter = useDialogState((state) => state.is_painter);
  return (
    <Chips
      label="material_dialog/content/category"
      options={is_painter ? type_filters.slice(1, 3) : type_filters}
      chosen={useDialogState((state) => state.chosen_filter)}
      on_choose={list.choose_filter}
    />
  );
}

function MallOrder() {
  const text = useText();
  const { list } = useSession();
  return (
    <>
      <Chips
        label="material_dialog/content/sort"
        options={sorts}
        chosen={useDialogState((state) => state.sort)}
        on_choose={(sort) => list.reset_content({ sort })}
      />
      <label className="material-switch">
        <input
          type="checkbox"
          checked={useDialogState((state) => state.uncollected_only)}
          onChange={({ target }) => list.reset_content({ uncollected_only: target.checked })}
        />
        {text('material_dialog/content/collected_only')}
      </label>
    </>
  );
}
