import { ZuiInput, type ZuiInputProps } from './zui_input.tsx';

/** A field without a frame, on a line. */
export const UnderlineInput = (props: Omit<ZuiInputProps, 'size' | 'className'>) => (
  <ZuiInput {...props} size="sm" className="ZUI-input-underline" />
);

export const SearchInput = (props: Omit<ZuiInputProps, 'clearBtn' | 'iconsPrefix' | 'className'>) => (
  <ZuiInput {...props} clearBtn iconsPrefix={[{ img: '#zui_iconserch1', size: 18 }]} className="ZUI-input-search" />
);
