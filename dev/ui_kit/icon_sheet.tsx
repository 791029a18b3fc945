import '#ui_kit/icons/extension_cards_icons.ts';
import '#ui_kit/icons/midi_painter_icons.ts';
import '#ui_kit/icons/paint_editor_icons.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';

/** Every symbol that the sprites have put into the page. */
export const IconSheet = () => (
  <section className="icons">
    {[...document.querySelectorAll('symbol')].map(({ id }) => (
      <figure key={id} title={id}>
        <Icon id={`#${id}`} size={28} />
      </figure>
    ))}
  </section>
);
