/** What can be done with the toolbox category that was clicked with the right button. */
export function ToolboxCategoryMenu(_props: { hide_toolbox_menu: () => void }) {
  return null;
}
