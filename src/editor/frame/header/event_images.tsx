import type { FeaturedEvent } from '#app/store/header_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Each image leads to its event. */
export function EventImages({ events }: { events: FeaturedEvent[] }) {
  const text = useText();
  return (
    <span className="event-images">
      {events.map(({ id, cover_url, act_url }) => (
        <button key={id} type="button" onClick={() => open_url(act_url)}>
          <img src={cover_url} alt={text('header/operation_entry')} />
        </button>
      ))}
    </span>
  );
}
