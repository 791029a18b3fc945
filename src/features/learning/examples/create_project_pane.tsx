/*
 * Shows the start card for a blank project above the samples, either as sections with banners or
 * as one filtered list. The data lives in a `SampleLists` object outside React's state: it calls
 * `draw` when there is something new to show, and the pane then reads its fields again. Scrolling
 * and the category tabs feed back into that object through `fill` and `select`.
 */
import { useEffect, useReducer, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { report_click, report_element_event } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { is_near_bottom } from '#app/utils/elements.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { localise } from '../localised_text.ts';
import { SampleBannerCarousel } from './banner_carousel.tsx';
import { entry_report_name } from './example_dialog_entry.ts';
import { open_blank_project, open_sample } from './open_example.ts';
import { labels_of, type SampleRecord } from './sample_api.ts';
import { SampleCard } from './sample_card.tsx';
import { SampleLists } from './sample_lists.ts';

const SCROLL_DEBOUNCE = 150;

/**
 * Ties a `SampleLists` object to the component: it supplies the redraw and the scroll measurement,
 * and returns the props that the scrolling element must carry.
 */
function useSampleLists() {
  const area = useRef<HTMLDivElement>(null);
  // The count itself is never read; raising it only forces a render, because React can't see
  // changes inside `lists`.
  const [, draw] = useReducer((count: number) => count + 1, 0);
  // The initialiser runs for the first render and its object is kept, so loaded samples survive
  // redraws.
  const [lists] = useState(
    () =>
      new SampleLists({
        // Rendering synchronously means the DOM already holds the new cards when `draw` returns,
        // so a following `is_at_bottom` measures the new height and not the old one.
        draw: () => flushSync(draw),
        is_at_bottom: () => area.current !== null && is_near_bottom(area.current),
      }),
  );
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Starts loading on mount. The cleanup drops a pending scroll check, so it can't fire after the
  // pane is gone.
  useEffect(() => {
    lists.start().catch(console.error);
    return () => clearTimeout(timer.current);
  }, [lists]);
  function onScroll() {
    // Each scroll event restarts the wait, so `fill` runs once the scrolling has paused for 150
    // ms.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => lists.fill(), SCROLL_DEBOUNCE);
  }
  return { lists, area_props: { ref: area, onScroll } };
}

/** The blank project, banners and samples. */
export function CreateProjectPane() {
  const text = useText();
  const has_banners = useAppSelector((state) => state.common_state.ui_cfg?.new_file_dialog.banner);
  const { lists, area_props } = useSampleLists();
  const { categories, banners, top_three, sections, filtered, selected } = lists;

  function choose(sample: SampleRecord) {
    report_click(`作品弹窗-（${entry_report_name()}）打开示例程序`);
    // The category is reported by its `zh` name, whatever language the user sees, and the page
    // counts from 1.
    report_element_event('sample_product_label_click', {
      ...labels_of(sample),
      exposed_location: localise(selected.name, 'zh'),
      exposed_page: String(lists.page + 1),
      element_type: 'sample',
      element_id: sample.id,
    });
    open_sample(sample);
  }
  const cards = (samples: SampleRecord[]) =>
    samples.map((sample) => <SampleCard key={sample.id} sample={sample} on_click={() => choose(sample)} />);
  // A section spans as many columns as it has samples, up to four: two samples take 2, seven take
  // 4. An empty one is left out along with its heading.
  const section = (title: string, samples: SampleRecord[], key?: string) =>
    samples.length > 0 && (
      <section key={key} className="sample-section" style={{ gridColumn: `span ${Math.min(samples.length, 4)}` }}>
        <h3>{title}</h3>
        {cards(samples)}
      </section>
    );

  return (
    <>
      <div className="work-list-bar sample-bar">
        <div role="tablist">
          {categories.map((category) => (
            <button
              key={category.label_id}
              type="button"
              role="tab"
              aria-selected={category === selected}
              onClick={() => lists.select(category)}
            >
              {localise(category.name)}
            </button>
          ))}
        </div>
      </div>
      <div className="work-list-cards" {...area_props}>
        <button type="button" className="start-card" data-report-click="作品弹窗-空白作品" onClick={open_blank_project}>
          <Icon id="#iconicon_add" size={32} />
          <b>{text('project/create_blank_project')}</b>
        </button>
        {!filtered && has_banners && banners.length > 0 && <SampleBannerCarousel banners={banners} />}
        {filtered ? (
          cards(filtered.samples)
        ) : (
          <>
            {section(text('project/newest_samples'), top_three)}
            {sections.map(({ category, samples }) => section(localise(category.name), samples, category.label_id))}
          </>
        )}
      </div>
    </>
  );
}
