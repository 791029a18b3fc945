import velmora_think from '#ui_kit/mascot/velmora_think.svg';
import { useText } from '#ui_kit/use_text.ts';
import { BlockPreview } from './block_preview.tsx';
import { CardImage, CardName } from './lab_category_item.tsx';
import type { Card } from './lab_choice.ts';

type Props = {
  hovered: Card | undefined;
  selected: Card[];
  /** Message id, for when there is neither. */
  hint: string;
};

/** The lab's right column: the blocks of the card under the pointer, else what has been chosen. */
export function LabSummary({ hovered, selected, hint }: Props) {
  const text = useText();
  if (hovered) {
    return (
      <>
        <h3>
          <CardName card={hovered} />
        </h3>
        <BlockPreview card={hovered} />
      </>
    );
  }
  if (selected.length === 0) {
    return (
      <div className="lab-hint">
        <img src={velmora_think} width={88} alt="" />
        <p>{text(hint)}</p>
      </div>
    );
  }
  return (
    <>
      <h3>{text('lab/selected_items')}</h3>
      <ul className="lab-selection">
        {selected.map((card) => (
          <li key={card.key}>
            <CardImage card={card} size={56} />
            <CardName card={card} />
          </li>
        ))}
      </ul>
    </>
  );
}
