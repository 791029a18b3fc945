import './themes/tokens.css';
import './base.css';
import './icons/editor_icons.ts';
import './pointer_kind.ts';
import { get_stored_theme } from '#app/themes/themes.ts';
import { install_double_clicks } from './double_click.ts';
import { apply_color_theme } from './themes/color_theme.ts';
import { theme_properties } from './themes/theme_properties.ts';

// Imported first by every page that shows the kit: icons, type and colours are there before anything is drawn, and
// whatever listens to a press does so after the double clicks.
install_double_clicks();
document.head.append(Object.assign(document.createElement('style'), { textContent: theme_properties() }));
apply_color_theme(get_stored_theme());
