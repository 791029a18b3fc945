import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { open_url } from '#app/utils/navigation.ts';
import { lab_hardware_items } from '#blocks/toolbox/lab_cards.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import type { Card } from './lab_choice.ts';

export const CardImage = ({ card: { image }, size }: { card: Card; size: number }) =>
  image.startsWith('#') ? <Icon id={image} size={size} /> : <img src={image} width={size} height={size} alt="" />;

/** A device's name is followed by its model. */
export function CardName({ card: { key } }: { card: Card }) {
  const text = useText();
  const model = lab_hardware_items.entries.has(key) ? text(`lab/${key}_model_name`) : '';
  return `${text(`lab/${key}_name`)}\u00a0${model}`.trim();
}

function open_help_page({ help_url = '' }: Card) {
  const { help_book } = get_client_config();
  open_url(help_book[get_language() as keyof typeof help_book] + help_url);
}

type Props = {
  card: Card;
  is_selected: boolean;
  is_disabled: boolean;
  enable_help_book: boolean;
  on_toggle(): void;
  on_hover(): void;
};

export function LabCategoryItem({ card, is_selected, is_disabled, enable_help_book, on_toggle, on_hover }: Props) {
  const text = useText();
  return (
    <li className="lab-card" onMouseEnter={on_hover}>
      {/* biome-ignore lint/a11y/useSemanticElements: a tile with an image */}
      <button
        type="button"
        role="checkbox"
        aria-checked={is_selected}
        aria-disabled={is_disabled}
        onFocus={({ currentTarget }) => currentTarget.matches(':focus-visible') && on_hover()}
        onClick={({ currentTarget }) => {
          if (is_disabled) return;
          currentTarget.scrollIntoView({ block: 'nearest' });
          on_toggle();
        }}
      >
        <CardImage card={card} size={84} />
        <strong>
          <CardName card={card} />
        </strong>
        <span className="lab-description">{text(`lab/${card.key}_description`)}</span>
        {card.is_new && !card.is_added && <span className="lab-new">NEW</span>}
        {card.is_added && <span className="lab-added">{text('lab/added')}</span>}
        {is_selected && <Icon class_name="lab-tick" id="#zui_check" size={12} />}
      </button>
      {enable_help_book && card.help_url && (
        <button type="button" className="lab-link" onClick={() => open_help_page(card)}>
          {text('lab/block_read_more')}
        </button>
      )}
    </li>
  );
}
