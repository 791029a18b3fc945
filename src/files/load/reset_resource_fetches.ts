import { cancel_image_fetches, renew_image_fetch_token } from '#assets/resources/image_url_fetcher.ts';
import { cancel_style_loading } from '#document/entities/load_styles.ts';

/** Long enough for the steps of the load that was given up to fail, too. */
const PAUSE = 1000;

/** Gives up loading the images of a project. */
export function reset_resource_fetches() {
  cancel_style_loading();
  cancel_image_fetches();
  setTimeout(renew_image_fetch_token, PAUSE);
}
