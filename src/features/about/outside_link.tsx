import './outside_link.css';
import { open_url } from '#app/utils/navigation.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Opens a page outside the editor. `text` is a message id. */
export function OutsideLink({ text, url }: { text: string; url: string }) {
  return (
    <button type="button" className="text-link" onClick={() => open_url(url)}>
      {useText()(text)}
    </button>
  );
}
