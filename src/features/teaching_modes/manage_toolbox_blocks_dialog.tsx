import './manage_toolbox_blocks_dialog.css';
import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { close_dialog } from '#app/store/dialog_state.ts';
import { get_sprite_toolbox_categories } from '#blocks/toolbox/category_tables.ts';
import {
  get_hidden_blocks,
  get_hidden_categories,
  set_hidden_blocks,
  set_hidden_categories,
} from '#blocks/toolbox/hidden_toolbox_lists.ts';
import { get_category_block_whitelist, types_with_built_xml } from '#blocks/toolbox/toolbox_manage_whitelist.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { category_tick, choice_of, hidden_lists_of, toggle_block, toggle_category } from './toolbox_choice.ts';
import { useBlockImages } from './use_block_images.ts';

const whitelist = get_category_block_whitelist();

type TickProps = { id: string; tick: boolean | 'mixed'; name: string; disabled?: boolean; on_change(): void };

const Tick = ({ id, tick, name, disabled, on_change }: TickProps) => (
  <input
    id={id}
    type="checkbox"
    aria-label={name}
    checked={tick === true}
    disabled={disabled}
    ref={(input) => {
      if (input) input.indeterminate = tick === 'mixed';
    }}
    onChange={on_change}
  />
);

/** A teacher chooses the categories and blocks that the class sees. */
export function ManageToolboxBlocksDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const [at_opening] = useState(() =>
    choice_of(whitelist, { toolbox: get_hidden_categories(), blocks: get_hidden_blocks() }),
  );
  const [choice, set_choice] = useState(at_opening);
  const [current, set_current] = useState('events');
  const blocks = useBlockImages(whitelist[current] as string[]);
  const categories = Object.values(get_sprite_toolbox_categories()).filter(({ id }) => id in whitelist);

  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const confirm = () => {
    const hidden = hidden_lists_of(choice);
    set_hidden_categories(hidden.toolbox);
    set_hidden_blocks(hidden.blocks);
    close();
  };
  return (
    <DialogFrame
      class_name="toolbox-manager"
      is_window
      title={text('manage_toolbox_blocks/title')}
      close_btn
      on_request_close={close}
    >
      <ul className="toolbox-manager-categories">
        {categories.map(({ id, category_name, icon, color }) => {
          const tick = category_tick(choice, id);
          const toggle = () => {
            set_choice(toggle_category(choice, id));
            set_current(id);
          };
          return (
            <li key={id} className={class_names(id === current && 'current', !tick && 'hidden-from-class')}>
              <label htmlFor={`toolbox-manager-${id}`}>
                <Tick id={`toolbox-manager-${id}`} tick={tick} name={category_name} on_change={toggle} />
              </label>
              <button type="button" aria-current={id === current} onClick={() => set_current(id)}>
                <Icon id={`#${icon}`} size={24} custom_styles={{ color }} />
                {category_name}
              </button>
            </li>
          );
        })}
      </ul>
      <div className="toolbox-manager-blocks" key={current}>
        {blocks?.map(({ type, image }) => {
          const tick = choice[current]?.[type] ?? true;
          return (
            <label
              key={type}
              htmlFor={`toolbox-manager-block-${type}`}
              className={class_names(!tick && 'hidden-from-class')}
            >
              <Tick
                id={`toolbox-manager-block-${type}`}
                tick={tick}
                name={type}
                disabled={types_with_built_xml().includes(type)}
                on_change={() => set_choice(toggle_block(choice, current, type))}
              />
              {image ? <img srcSet={`${image} 2.2x`} alt="" draggable={false} /> : type}
            </label>
          );
        }) ?? <p role="status">{text('manage_toolbox_blocks/loading')}</p>}
      </div>
      <DialogActions
        back={{ label: text('manage_toolbox_blocks/cancel'), on_click: close }}
        action={{
          label: text('manage_toolbox_blocks/confirm'),
          disable: JSON.stringify(choice) === JSON.stringify(at_opening),
          on_click: confirm,
        }}
      />
    </DialogFrame>
  );
}
