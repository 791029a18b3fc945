import fallback_style_image from './images/missing_image.png?inline';
import blank_image from './images/transparent.png?inline';
import default_screen_style_image from './images/white.png?inline';

/** Data URLs: `fallback_style_image` stands wherever the image of a style is missing or broken. */
export { blank_image, default_screen_style_image, fallback_style_image };

/** Marks the URLs of the library that the desktop application brings along. */
export const offline_material_folder = 'offline/offline_material/';
