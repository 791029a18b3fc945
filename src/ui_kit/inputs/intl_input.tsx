import type { CSSProperties, FocusEvent, ReactElement } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import type { TextElement } from './use_typed_text.ts';
import { ZuiInput, type ZuiInputProps } from './zui_input.tsx';

type SameName =
  | 'value'
  | 'type'
  | 'size'
  | 'align'
  | 'disable'
  | 'autofocus'
  | 'tooltip'
  | 'linter'
  | 'lintTrigger'
  | 'placeholderSize'
  | 'aria-label';

export type IntlInputProps = Pick<ZuiInputProps, SameName> & {
  /** Message ids. */
  placeholder?: string;
  label?: string;
  classname?: string;
  icons_prefix?: ZuiInputProps['iconsPrefix'];
  icons_suffix?: ZuiInputProps['iconsSuffix'];
  clear_btn?: boolean;
  width?: CSSProperties['width'];
  height?: CSSProperties['height'];
  margin?: CSSProperties['margin'];
  input_style?: CSSProperties;
  auto_complete?: string;
  max_length?: number;
  value_prefix?: string;
  value_suffix?: string;
  hint_y_direction?: 'up';
  is_error?: boolean;
  lint_alert?: ZuiInputProps['lintAlert'];
  get_input_el?: ZuiInputProps['getInputEl'];
  get_clear_input_fn?: ZuiInputProps['getClearInputFn'];
  on_change?: ZuiInputProps['onChange'];
  on_enter_down?: ZuiInputProps['onEnterDown'];
  saved_text?: ZuiInputProps['savedText'];
  on_focus?: ZuiInputProps['onFocus'];
  on_blur?: (event: FocusEvent<TextElement>) => void;
  /** Name under which a change is reported once the field is left. */
  data_report_on_blur?: string;
  /** Stands in for `icons_suffix`. */
  children?: ReactElement;
};

export function IntlInput({ children, on_blur, input_style, width, height, margin, ...props }: IntlInputProps) {
  const text = useText();
  return (
    <ZuiInput
      {...props}
      placeholder={text(props.placeholder)}
      label={text(props.label)}
      clearLabel={text(sign_names.clear)}
      className={props.classname}
      iconsPrefix={props.icons_prefix}
      iconsSuffix={props.icons_suffix ?? children}
      clearBtn={props.clear_btn}
      inputStyle={{ padding: 0, width, height, margin, ...input_style }}
      autoComplete={props.auto_complete}
      maxLength={props.max_length}
      valuePrefix={props.value_prefix}
      valueSuffix={props.value_suffix}
      hintYDirection={props.hint_y_direction}
      isError={props.is_error}
      lintAlert={props.lint_alert}
      getInputEl={props.get_input_el}
      getClearInputFn={props.get_clear_input_fn}
      onChange={props.on_change}
      onEnterDown={props.on_enter_down}
      savedText={props.saved_text}
      onFocus={props.on_focus}
      onBlur={(event, value_before_focus) => {
        const { data_report_on_blur } = props;
        if (data_report_on_blur && event.currentTarget.value !== value_before_focus) report_click(data_report_on_blur);
        on_blur?.(event);
      }}
    />
  );
}
