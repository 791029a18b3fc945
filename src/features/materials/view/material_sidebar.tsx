/*
 * Draws the sidebar of the current tab: fixed categories and the user's groups for the library, or
 * the categories from the dialog state and the themes for the mall. Both kinds use Category, which
 * unfolds its filters while it is the chosen one. Categories and filters are known by number, and
 * these numbers also find the types, filters and report names, so an index must mean the same in
 * all of them.
 */
import './material_sidebar.css';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { get_iframe_platform } from '#app/url/url_params.ts';
import { useText } from '#ui_kit/use_text.ts';
import { index_of_theme, is_mall } from '../dialog/dialog_store.ts';
import { LibraryCategory } from '../material_dialog_state.ts';
import { material_display_name } from '../material_item.ts';
import { category_report_names, filter_report_names, MATERIAL_FILTERS, MATERIAL_TYPES } from '../material_library.ts';
import { GroupList } from './group_list.tsx';
import { useDialogState, useSession } from './session_context.ts';
import { SidebarEntry } from './sidebar_entry.tsx';

/**
 * The order here is only that on the screen; state and reports go by the category value, so rows
 * can be moved freely.
 */
const library_categories = [
  { category: LibraryCategory.ACTOR, label: 'actor', icon: '#iconicn_character_of' },
  { category: LibraryCategory.BACKGROUND, label: 'background', icon: '#iconicn_fengjingr_act' },
  { category: LibraryCategory.MUSIC, label: 'audio', icon: '#iconicn_shengyin_act' },
  { category: LibraryCategory.LESSON, label: 'lesson', icon: '#iconlesson_act' },
  { category: LibraryCategory.SCHOOL_LESSON, label: 'school_lesson', icon: '#iconlesson_act' },
];

/** The mall's categories, by their Chinese names. */
const category_icons: Partial<Record<string, string>> = {
  角色形象: '#iconicn_character_of',
  角色: '#iconicn_character_of',
  背景: '#iconicn_fengjingr_act',
  道具: '#iconitem_nor',
  界面: '#iconUIkits_nor',
  音效: '#iconsound_act',
  配乐: '#iconicn_shengyin_act',
  声音: '#iconicn_shengyin_act',
};

export function MaterialSidebar() {
  return <nav className="material-sidebar">{useDialogState(is_mall) ? <MallCategories /> : <LibraryCategories />}</nav>;
}

function LibraryCategories() {
  const text = useText();
  const is_painter = useDialogState((state) => state.is_painter);
  const is_have_lesson = useDialogState((state) => state.is_have_lesson);
  // What the first two cases do not settle reaches the last line, which offers everything but
  // music in the painter. School lessons need both the right platform and an editor that is not
  // the painter.
  const is_offered = (category: LibraryCategory) => {
    if (category === LibraryCategory.LESSON) return is_have_lesson;
    if (category === LibraryCategory.SCHOOL_LESSON) return !is_painter && get_iframe_platform() === 'edu-school';
    return category !== LibraryCategory.MUSIC || !is_painter;
  };
  const filter_labels = (category: LibraryCategory) => {
    // A category without a material type has no filters. The first name is dropped because
    // Category puts "All" in front itself: of three names two are passed on, and the three buttons
    // again have the indexes 0 to 2.
    const type = MATERIAL_TYPES[category as number];
    const names = type ? MATERIAL_FILTERS[type].slice(1) : [];
    return names.map((name) => text(`material_dialog/sidebar/filter/${name.toLowerCase()}`));
  };
  const report = (category: LibraryCategory, filter?: number) => {
    // Compared with undefined because filter 0 is a real one, "All", and has to be reported. A
    // click on the category itself passes no filter and gets no suffix.
    const filter_name = filter === undefined ? '' : `-${filter_report_names[category]?.[filter]}`;
    report_material_button_click(`默认分类-${category_report_names[category]}${filter_name}`);
  };
  return (
    <>
      <h3>{text('material_dialog/sidebar/default_material')}</h3>
      {library_categories
        .filter(({ category }) => is_offered(category))
        .map(({ category, label, icon }) => (
          <Category
            key={category}
            {...{ category, icon }}
            name={text(`material_dialog/${label}`)}
            filters={filter_labels(category)}
            on_click={(filter) => report(category, filter)}
          />
        ))}
      <GroupList />
    </>
  );
}

function MallCategories() {
  const text = useText();
  const { list } = useSession();
  // A category's number in the mall is its index in this list, not its id; the themes get theirs
  // from index_of_theme.
  const categories = useDialogState((state) => state.mall_category);
  const theme_category = useDialogState(index_of_theme);
  // Icons are looked up by the Chinese name in whatever language the entry is shown, and an
  // unknown name has none. Properties serve as filters only where subsets are missing altogether;
  // an empty subsets list means no filters.
  return (
    <>
      {categories.map(({ id, name, subsets, properties }, category) => (
        <Category
          key={id}
          category={category}
          name={material_display_name(name)}
          icon={category_icons[material_display_name(name, 'zh')]}
          filters={(subsets ?? properties ?? []).map((filter) => material_display_name(filter.name))}
        />
      ))}
      <SidebarEntry
        category={theme_category}
        icon="#icontheme_nor"
        name={text('material_dialog/theme')}
        on_click_again={() => list.choose_category(theme_category)}
      />
    </>
  );
}

type CategoryProps = {
  category: number;
  name: string;
  icon?: string;
  /** Those after "All". */
  filters: string[];
  /** Hears of every click on the category, or on one of its filters. */
  on_click?: (filter?: number) => void;
};

function Category({ filters, on_click, ...entry }: CategoryProps) {
  const text = useText();
  const { list } = useSession();
  // The hook stands before the length check, so it is called in every render; the other way round,
  // a category without filters would skip it.
  const is_open = useDialogState((state) => state.chosen_category === entry.category) && filters.length > 0;
  // During a search no filter is marked. Any of them then differs from undefined, so clicking even
  // the one used before the search chooses it again.
  const chosen_filter = useDialogState((state) => (state.current_keyword ? undefined : state.chosen_filter));
  // An entry without filters gets undefined for is_open rather than false, which keeps "cannot
  // open" apart from "closed".
  return (
    <>
      <SidebarEntry {...entry} is_open={filters.length > 0 ? is_open : undefined} on_click={on_click} />
      {is_open &&
        [text('material_dialog/all'), ...filters].map((name, filter) => (
          <button
            key={name}
            type="button"
            className="material-sidebar-filter"
            aria-current={filter === chosen_filter}
            onClick={() => {
              // Every click is reported, but the list is only asked for a filter that is not
              // chosen yet, so the same one is not loaded twice.
              on_click?.(filter);
              if (filter !== chosen_filter) void list.choose_filter(filter);
            }}
          >
            {name}
          </button>
        ))}
    </>
  );
}
