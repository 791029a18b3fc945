import { type ComponentProps, useImperativeHandle, useRef } from 'react';
import { type TypedTextProps, useTypedText } from './use_typed_text.ts';

type Typing = Pick<TypedTextProps, 'value' | 'onChange' | 'onFocus' | 'onBlur'>;

/** An input without a frame, whose owner may correct what is typed: an input method has finished its word by then. */
export function TypedInput({
  ref,
  value,
  onChange,
  onFocus,
  onBlur,
  ...props
}: Typing & Omit<ComponentProps<'input'>, keyof Typing>) {
  const input = useRef<HTMLInputElement>(null);
  // Once: an owner's ref may take the focus, and the input is also drawn anew when it is left.
  useImperativeHandle(ref, () => input.current as HTMLInputElement, []);
  const { text, events } = useTypedText(input, { value, onChange, onFocus, onBlur }, () => {});
  return <input {...props} ref={input} value={text} {...events} />;
}
