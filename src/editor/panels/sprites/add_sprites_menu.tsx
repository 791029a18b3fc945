import './add_sprites_menu.css';
import { useState } from 'react';
import { AnimatedIcon } from '#editor/panels/sprites/animated_icon.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { useText } from '#ui_kit/use_text.ts';
import { type AddWay, get_add_ways } from './add_ways.ts';

/** The ways to new actors. It lies over the list while it is open. */
export function AddSpritesMenu({ is_open, close }: { is_open: boolean; close: () => void }) {
  return (
    <div className={class_names('add-sprites', is_open && 'open')}>
      {is_open &&
        get_add_ways().map((way, index) => <WayButton key={way.text} way={way} index={index} close={close} />)}
    </div>
  );
}

function WayButton({ way, index, close }: { way: AddWay; index: number; close: () => void }) {
  const [has_pointer, set_has_pointer] = useState(false);
  const text = useText();
  return (
    <button
      type="button"
      style={{ animationDelay: `${33 * index}ms` }}
      data-report-click={way.data_report}
      onPointerEnter={() => set_has_pointer(true)}
      onPointerLeave={() => set_has_pointer(false)}
      onClick={() => {
        close();
        way.add();
      }}
    >
      <AnimatedIcon file={way.icon} is_playing={has_pointer} />
      {text(way.text)}
    </button>
  );
}
