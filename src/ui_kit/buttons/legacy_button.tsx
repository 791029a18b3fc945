import './legacy_button.css';
import { class_names } from '#ui_kit/class_names.ts';
import { get_zui_theme } from '#ui_kit/themes/kit_theme.ts';
import { useText } from '#ui_kit/use_text.ts';
import { ZuiButton, type ZuiButtonProps } from './zui_button.tsx';

const kit_types = ['transparent', 'primary', 'danger', 'secondary'] as const;
type KitType = (typeof kit_types)[number];

/** Kinds that the light theme draws in a way of its own. */
const themed_kinds = ['light-header', 'light', 'dark', 'dark3', 'dark4', 'primary-light-dis', 'primary-outline'];

type Renamed =
  'type' | 'className' | 'wrapClassName' | 'tooltip' | 'dataReport' | 'isSelected' | 'borderRadius' | 'bgColor';
type RenamedEvent = 'onClick' | 'onContextMenu' | 'onMouseEnter' | 'onMouseLeave';

type LegacyButtonProps = Omit<ZuiButtonProps, Renamed | RenamedEvent> & {
  /** A type of the kit's button, or one of the kinds of legacy_button.css. */
  type?: KitType | (string & {});
  classnames?: string;
  /** Message id, or finished text with `tooltip_no_intl`. */
  tooltip?: string;
  tooltip_no_intl?: boolean;
  data_report?: string;
  is_selected?: boolean;
  border_radius?: ZuiButtonProps['borderRadius'];
  bg_color?: string;
  on_click?: ZuiButtonProps['onClick'];
  on_context_menu?: ZuiButtonProps['onContextMenu'];
  on_mouse_enter?: ZuiButtonProps['onMouseEnter'];
  on_mouse_leave?: ZuiButtonProps['onMouseLeave'];
};

const is_kit_type = (type: string | undefined): type is KitType => (kit_types as readonly unknown[]).includes(type);

function kind_class(type: string | undefined) {
  if (!type || is_kit_type(type)) return '';
  return themed_kinds.includes(type) && get_zui_theme() === 'yellow' ? `l-${type}` : type;
}

export function LegacyButton({
  type,
  classnames,
  width = 'auto',
  height = 'auto',
  tooltip,
  tooltip_no_intl,
  data_report,
  is_selected,
  border_radius,
  bg_color,
  on_click,
  on_context_menu,
  on_mouse_enter,
  on_mouse_leave,
  ...passed
}: LegacyButtonProps) {
  const text = useText();
  return (
    <ZuiButton
      {...passed}
      type={is_kit_type(type) ? type : 'transparent'}
      className={class_names(classnames, kind_class(type))}
      wrapClassName="tv4-old-btn"
      width={width}
      height={height}
      tooltip={tooltip_no_intl ? tooltip : text(tooltip) || undefined}
      dataReport={data_report}
      isSelected={is_selected}
      borderRadius={border_radius}
      bgColor={bg_color}
      onClick={on_click}
      onContextMenu={on_context_menu}
      onMouseEnter={on_mouse_enter}
      onMouseLeave={on_mouse_leave}
    />
  );
}
