export { CommonDropDownButton } from './buttons/common_drop_down_button.tsx';
export { LegacyButton } from './buttons/legacy_button.tsx';
export { DialogFrame } from './dialogs/dialog_frame.tsx';
export { Icon } from './icons/icon.tsx';
export { IntlInput } from './inputs/intl_input.tsx';
export { DragGuides } from './lists/drag_guides.tsx';
export { ExpandFooter } from './lists/expand_footer.tsx';
export { IntlMenu, IntlMenuShowMode } from './menus/intl_menu.tsx';
export { ThemedSpinner } from './progress/themed_spinner.tsx';
