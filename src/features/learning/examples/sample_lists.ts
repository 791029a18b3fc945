import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import {
  type BannerRecord,
  DEFAULT_CATEGORY,
  fetch_banners,
  fetch_newest_samples,
  fetch_offline_demo_list,
  fetch_sample_categories,
  fetch_samples_page,
  type SampleCategory,
  type SampleRecord,
} from './sample_api.ts';

/** The samples of one category, as far as they are loaded. */
type Section = { category: SampleCategory; samples: SampleRecord[]; next_page: number; is_complete: boolean };

type View = {
  /** Draws the lists before it returns. */
  draw(): void;
  is_at_bottom(): boolean;
};

/** The offline list has no categories. */
const OFFLINE_CATEGORY = { label_id: '5190', name: '-' };

const new_section = (category: SampleCategory): Section => ({
  category,
  samples: [],
  next_page: 0,
  is_complete: false,
});

const without = (shown: SampleRecord[], samples: SampleRecord[]) =>
  samples.filter(({ id }, index) => ![...shown, ...samples.slice(0, index)].some((other) => other.id === id));

/** What the create tab shows. It loads one page at a time, as far as the user has scrolled. */
export class SampleLists {
  categories: SampleCategory[] = [];
  banners: BannerRecord[] = [];
  top_three: SampleRecord[] = [];
  /** The default group: every category, without the top three. */
  sections: Section[] = [];
  /** The chosen category; absent in the default group. */
  filtered: Section | undefined;
  private is_requesting = false;
  private readonly view: View;

  constructor(view: View) {
    this.view = view;
  }

  get selected() {
    return this.filtered?.category ?? DEFAULT_CATEGORY;
  }

  /** The section that the next page belongs to. */
  private get loading() {
    return (this.filtered ? [this.filtered] : this.sections).find(({ is_complete }) => !is_complete);
  }

  /** For usage reports. */
  get page() {
    return (this.filtered ?? this.loading)?.next_page ?? 0;
  }

  async start() {
    const is_offline = is_desktop_offline_mode();
    const [categories, banners, { items }] = await Promise.all([
      fetch_sample_categories(),
      fetch_banners(),
      is_offline ? fetch_offline_demo_list() : fetch_newest_samples(),
    ]);
    const newest = without([], items);
    this.categories = categories;
    this.banners = banners;
    this.top_three = newest.slice(0, 3);
    this.sections = is_offline
      ? [{ ...new_section(OFFLINE_CATEGORY), samples: newest.slice(3), is_complete: true }]
      : categories.slice(1).map(new_section);
    this.view.draw();
    await this.load_page();
  }

  async select(category: SampleCategory) {
    if (this.is_requesting || category === this.selected) return;
    this.filtered = category === DEFAULT_CATEGORY ? undefined : new_section(category);
    this.view.draw();
    await (this.filtered ? this.load_page() : this.fill());
  }

  /** Loads pages until the lists reach below what is in sight. */
  async fill() {
    if (this.view.is_at_bottom()) await this.load_page();
  }

  /** After a failure the next scroll tries again. */
  private async load_page() {
    const section = this.loading;
    if (!section || this.is_requesting) return;
    this.is_requesting = true;
    const page = await fetch_samples_page(section.category, section.next_page).catch(console.error);
    this.is_requesting = false;
    if (!page) return;
    const shown = this.filtered ? section.samples : [...this.top_three, ...section.samples];
    section.samples = [...section.samples, ...without(shown, page.items)];
    section.is_complete = page.is_last || page.items.length === 0;
    if (!section.is_complete) section.next_page += 1;
    this.view.draw();
    await this.fill();
  }
}
