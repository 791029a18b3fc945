/*
 * Shows one banner at a time and moves to the next every five seconds, unless the pointer is over
 * it. The timer and the dots both set `current`, which decides the banner that can be used. A
 * click on a banner is reported before its target opens.
 */
import { useEffect, useState } from 'react';
import { report_element_event } from '#app/reports/analytics.ts';
import { open_url } from '#app/utils/navigation.ts';
import { ensure_url_prefix } from '#app/utils/urls.ts';
import { localise } from '../localised_text.ts';
import type { BannerRecord } from './sample_api.ts';

const INTERVAL = 5000;

function open_banner({ name, target_url }: BannerRecord) {
  const element_id = `示例程序-banner-${name}`;
  report_element_event('sample_product_label_click', { element_type: 'banner', element_id });
  // A banner without a target is still reported, but opens nothing.
  if (target_url) open_url(ensure_url_prefix(target_url));
}

export function SampleBannerCarousel({ banners }: { banners: BannerRecord[] }) {
  const [current, set_current] = useState(0);
  const [is_hovered, set_hovered] = useState(false);
  const count = banners.length;
  useEffect(() => {
    // One banner has nothing to rotate to, and with none the remainder by zero below would give
    // NaN.
    if (count < 2 || is_hovered) return;
    // The updater form reads the latest index, as the timer outlives many renders. With three
    // banners, index 2 is followed by (2 + 1) % 3 = 0. After the pointer leaves, a full interval
    // passes before the next change.
    const timer = setInterval(() => set_current((index) => (index + 1) % count), INTERVAL);
    return () => clearInterval(timer);
  }, [count, is_hovered]);
  return (
    <div className="banners" onPointerEnter={() => set_hovered(true)} onPointerLeave={() => set_hovered(false)}>
      {banners.map((banner, index) => (
        <button key={banner.id} type="button" inert={index !== current} onClick={() => open_banner(banner)}>
          <img src={banner.background_url} alt={localise(banner.name)} />
        </button>
      ))}
      {count > 1 && (
        <nav>
          {banners.map(({ id }, index) => (
            <button
              key={id}
              type="button"
              aria-label={`${index + 1} / ${count}`}
              aria-current={index === current}
              onClick={() => set_current(index)}
            />
          ))}
        </nav>
      )}
    </div>
  );
}
