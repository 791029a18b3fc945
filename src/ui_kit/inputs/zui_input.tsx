import './zui_input.css';
import {
  type CSSProperties,
  type FocusEvent,
  type HTMLInputTypeAttribute,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useRef,
} from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';
import { Tip } from '#ui_kit/tips/tip.tsx';
import { flash_refusal } from './flash_refusal.ts';
import { InputIcons, type InputIconsProp } from './input_icons.tsx';
import { leave_by_key } from './leave_by_key.ts';
import { useRestingPointer } from './use_resting_pointer.ts';
import { enter_text, type TextElement, type TextEvent, useTypedText } from './use_typed_text.ts';

export type ZuiInputProps = {
  /** When given, the field shows this and nothing else: what its owner does not take over is undone. */
  value?: string | number;
  type?: 'textarea' | HTMLInputTypeAttribute;
  size?: 'lg' | 'md' | 'sm';
  maxLength?: number;
  placeholder?: string;
  /** Floats above the text; stands in for the placeholder. */
  label?: string;
  /** The label's text while the field is in use. */
  topLabel?: string;
  /** Name of a field that has neither label nor placeholder. */
  'aria-label'?: string;
  clearBtn?: boolean;
  clearLabel?: string;
  iconsPrefix?: InputIconsProp;
  iconsSuffix?: InputIconsProp;
  inputStyle?: CSSProperties;
  className?: string;
  align?: CSSProperties['textAlign'];
  disable?: boolean;
  isError?: boolean;
  autofocus?: boolean;
  autoComplete?: string;
  /** Visible width in characters. */
  placeholderSize?: number;
  /** Repeat the value in a tip when the pointer rests on the field. */
  tooltip?: boolean;
  hintYDirection?: 'up';
  valuePrefix?: string;
  valueSuffix?: string;
  /** False refuses the value. */
  linter?: (value: string) => boolean;
  lintTrigger?: 'blur' | 'change';
  /** Shown under the field while the value is refused. */
  lintAlert?: ReactNode | (() => ReactNode);
  onChange?: (event: TextEvent, lint_passed: boolean) => void;
  onEnterDown?: (event: KeyboardEvent<TextElement>) => void;
  /** For a field that takes over its text when it is left: Enter leaves it, and Escape does with this text. */
  savedText?: string;
  onFocus?: (event: FocusEvent<TextElement>) => void;
  onBlur?: (event: FocusEvent<TextElement>, value_before_focus: string) => void;
  getInputEl?: (element: TextElement) => void;
  getClearInputFn?: (clear: () => void) => void;
};

const heights = { lg: 44, md: 36, sm: 28 };

export function ZuiInput(props: ZuiInputProps) {
  const {
    type = 'text',
    size = 'md',
    maxLength = 500,
    placeholder,
    label,
    clearBtn,
    disable,
    inputStyle,
    lintAlert,
  } = props;
  const frame = useRef<HTMLDivElement>(null);
  const element = useRef<TextElement>(null);
  const { text, has_focus, is_refused, counted_length, events } = useTypedText(element, props, () =>
    flash_refusal(frame.current),
  );
  const pointer = useRestingPointer();
  const is_area = type === 'textarea';
  const is_error = props.isError || is_refused;

  const clear = () => {
    if (element.current) enter_text(element.current, '');
    setTimeout(() => element.current?.focus());
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: handed out once; what they reach stays the same
  useEffect(() => {
    if (element.current) props.getInputEl?.(element.current);
    props.getClearInputFn?.(clear);
  }, []);

  const text_props = {
    ...events,
    value: text,
    maxLength,
    placeholder: label ? undefined : placeholder,
    'aria-label': props['aria-label'] || label || placeholder,
    'aria-invalid': is_error,
    readOnly: disable,
    autoFocus: props.autofocus,
  };
  const height = Number.parseFloat(String(inputStyle?.height)) || heights[size];
  return (
    <>
      <div
        ref={frame}
        className={class_names(
          'ZUI-input-wrap',
          is_area ? 'ZUI-input-type-ta' : 'ZUI-input-type-i',
          `ZUI-input-size-${size}`,
          disable && 'ZUI-input-disabled',
          has_focus && 'ZUI-input-focus',
          is_error && 'ZUI-input-error',
          props.className,
        )}
        style={inputStyle}
        {...(props.tooltip && pointer.events)}
      >
        <InputIcons icons={props.iconsPrefix} />
        {is_area ? (
          <textarea {...text_props} ref={element as Ref<HTMLTextAreaElement>} />
        ) : (
          <input
            {...text_props}
            ref={element as Ref<HTMLInputElement>}
            type={type}
            size={props.placeholderSize}
            autoComplete={props.autoComplete}
            style={{ textAlign: props.align }}
            onKeyDown={(event) => {
              if (props.savedText !== undefined) leave_by_key(event, props.savedText);
              if (event.key !== 'Enter' || !props.onEnterDown) return;
              // It may close a dialog, and must not press the button that has the focus then.
              event.preventDefault();
              props.onEnterDown(event);
            }}
          />
        )}
        {clearBtn && (
          <button
            type="button"
            className="ZUI-input-clear"
            // The Tab key leads on to the next field.
            tabIndex={-1}
            aria-label={props.clearLabel ?? '清除'}
            disabled={text === ''}
            onClick={clear}
          >
            <ZuiIcon id="#zui_iconnor2" size={12} />
          </button>
        )}
        <InputIcons icons={props.iconsSuffix} />
        {label && (has_focus || text === '') && (
          <span className="ZUI-input-label" style={{ transformOrigin: `28px ${12 - 2 * height}px` }} aria-hidden="true">
            {has_focus ? (props.topLabel ?? label) : label}
          </span>
        )}
        {is_area && (
          <span className="ZUI-input-counter">
            {counted_length}/{maxLength}
          </span>
        )}
      </div>
      {pointer.rest_place && text !== '' && (
        <Tip
          x={pointer.rest_place.x}
          y={pointer.rest_place.y + (props.hintYDirection === 'up' ? -12 : 12)}
          above={props.hintYDirection === 'up'}
        >
          {props.valuePrefix}
          {text}
          {props.valueSuffix}
        </Tip>
      )}
      {is_refused && lintAlert && (
        <div className="ZUI-input-alert" role="alert">
          {typeof lintAlert === 'function' ? lintAlert() : lintAlert}
        </div>
      )}
    </>
  );
}
