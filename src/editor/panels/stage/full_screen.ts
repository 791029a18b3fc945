/*
 * Takes a screenshot, lays it where the stage panel was, and sets the full-screen flag last. The
 * panel is measured before the wait for the screenshot.
 */
import { app_store } from '#app/store/app_store.ts';
import { data_url_to_blob } from '#app/utils/read_files.ts';
import { action_set_full_screen } from '#document/theatre/theatre_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

let backdrop_url = '';

/** The stage fills the page, before an image of itself. Without that image everything stays as it is. */
export async function enter_full_screen() {
  const backdrop = document.getElementById('full_screen_bg') as HTMLImageElement | null;
  const place = document.getElementById('theater-panel')?.getBoundingClientRect();
  const header_height = document.getElementById('tavlon_header')?.offsetHeight ?? 0;
  const stage = get_stage_facade();
  const image = await stage.screenshot().catch(() => undefined);
  if (!image || !backdrop) return;
  stage.hide_editor();
  // An object URL keeps its blob until it is revoked, so the previous image is released here.
  URL.revokeObjectURL(backdrop_url);
  backdrop_url = URL.createObjectURL(data_url_to_blob(image));
  backdrop.src = backdrop_url;
  if (place) {
    backdrop.width = place.width;
    backdrop.height = place.height;
    // With the panel at 120 and a header of 48, the image starts at 72px.
    backdrop.style.top = `${place.top - header_height}px`;
  }
  app_store.dispatch(action_set_full_screen({ full_screen: true }));
}
