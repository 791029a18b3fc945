import type { ReactNode } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { useText } from '#ui_kit/use_text.ts';
import { MenuShowMode } from './use_opening_by_parent.ts';
import { type MenuEntry, type MenuItem, ZuiMenu, type ZuiMenuProps } from './zui_menu.tsx';

export const IntlMenuShowMode = { HOVER: 'on_parent_hover', CLICK: 'on_parent_click', ALWAYS: 'always' } as const;
export type IntlMenuShowMode = (typeof IntlMenuShowMode)[keyof typeof IntlMenuShowMode];

export type IntlMenuItem = Pick<MenuItem, 'icon' | 'checked' | 'disable' | 'disableCloseOnClick' | 'style'> & {
  /** Message id, or finished text with `disable_intl`. */
  text?: ReactNode;
  hover_tips?: ReactNode;
  disable_intl?: boolean;
  sub_items?: IntlMenuEntry[];
  on_click?: MenuItem['onClick'];
  data_report?: string;
  data_report_hover?: string;
  disable_hover?: boolean;
};

export type IntlMenuEntry = IntlMenuItem | 'divider' | false;

type IntlMenuProps = Pick<ZuiMenuProps, 'position' | 'mask'> & {
  items: IntlMenuEntry[] | (() => IntlMenuEntry[]);
  show?: IntlMenuShowMode;
  checked_style?: ZuiMenuProps['checkedStyle'];
};

const modes = {
  [IntlMenuShowMode.HOVER]: MenuShowMode.HOVER,
  [IntlMenuShowMode.CLICK]: MenuShowMode.CLICK,
  [IntlMenuShowMode.ALWAYS]: MenuShowMode.ALWAYS,
};

type LookUp = (id: string) => string;

const translate =
  (look_up: LookUp) =>
  (entry: IntlMenuEntry): MenuEntry => {
    if (typeof entry !== 'object') return entry;
    const { text, hover_tips, disable_intl, sub_items, on_click, data_report, data_report_hover, disable_hover } =
      entry;
    const in_language = (given: ReactNode) => (typeof given === 'string' && !disable_intl ? look_up(given) : given);
    return {
      ...entry,
      text: in_language(text),
      hoverTips: in_language(hover_tips),
      subItems: sub_items?.map(translate(look_up)),
      onClick: on_click,
      dataReport: data_report,
      dataReportHover: data_report_hover,
      disableHover: disable_hover,
    };
  };

export function IntlMenu({ items, show = IntlMenuShowMode.HOVER, checked_style, ...passed }: IntlMenuProps) {
  const look_up = useText();
  return (
    <ZuiMenu
      {...passed}
      items={() => (typeof items === 'function' ? items() : items).map(translate(look_up))}
      show={modes[show]}
      checkedStyle={checked_style}
      reportEvent={report_click}
    />
  );
}
