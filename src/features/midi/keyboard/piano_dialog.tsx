import './piano_dialog.css';
import { piano_notes } from '#blocks/definitions/project_data/piano_notes.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { on_each_press } from '#ui_kit/double_click.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

const MIDDLE_C = 'C4';

export const is_black_key = (name: string) => name.length > 2;

function show_chosen_key(keys: HTMLElement | null) {
  const key = keys?.querySelector<HTMLElement>('[aria-pressed=true]') ?? keys?.querySelector<HTMLElement>('.middle');
  if (keys && key) keys.scrollLeft = key.offsetLeft - keys.clientWidth / 2;
}

type PianoDialogProps = {
  /** The notes' names, rising. `selected` and `on_press` count in them. */
  names: readonly string[];
  selected: number;
  /** The message ids of the buttons are this, then "/confirm" and "/cancel". */
  messages: string;
  on_press(index: number): void;
  on_confirm(): void;
  on_close(): void;
};

/** A whole piano, on which a note is chosen. */
export function PianoDialog({ names, selected, messages, on_press, on_confirm, on_close }: PianoDialogProps) {
  const text = useText();
  return (
    <DialogFrame class_name="note-keyboard" close_btn={false} on_escape={on_close} on_request_close={on_close}>
      <div ref={show_chosen_key} className="keys" onWheel={(event) => event.currentTarget.scrollBy(event.deltaY, 0)}>
        {names.map((name, index) => (
          <button
            key={name}
            type="button"
            className={is_black_key(name) ? 'black' : name === MIDDLE_C ? 'middle' : undefined}
            aria-label={name}
            aria-pressed={index === selected}
            {...on_each_press(() => on_press(index))}
          >
            <span>
              {name}
              <br />
              {piano_notes.indexOf(name) + 1 || '\u00a0'}
            </span>
          </button>
        ))}
      </div>
      <footer>
        <ZuiButton type="secondary" width={110} onClick={on_close}>
          {text(`${messages}/cancel`)}
        </ZuiButton>
        <ZuiButton width={110} onClick={on_confirm}>
          {text(`${messages}/confirm`)}
        </ZuiButton>
      </footer>
    </DialogFrame>
  );
}
