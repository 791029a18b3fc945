import './header_bar.css';
import { Icon } from '#ui_kit/icons/icon.tsx';

export type HeaderBarProps = { set_language: (code: string) => Promise<void> };

/** The bar at the top of the editor. */
export function HeaderBar(_props: HeaderBarProps) {
  return (
    <header id="tavlon_header">
      <Icon id="#iconLOGO" size={122} />
    </header>
  );
}
