import { cancel_image_fetches, renew_image_fetch_token } from '#assets/resources/image_url_fetcher.ts';
import { cancel_style_loading } from '#document/entities/load_styles.ts';

/** Gives up loading the images of a project. Those of the next one are fetched: it may open at once. */
export function reset_resource_fetches() {
  cancel_style_loading();
  cancel_image_fetches();
  renew_image_fetch_token();
}
