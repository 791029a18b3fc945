import { is_signed_out } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { UploadCode } from '#assets/resources/cdn_upload_constants.ts';
import { generate_preview } from '#document/builders/generate_preview.ts';
import { tell } from '#files/save/failure_notices.ts';
import { upload_one } from './cloud_save_steps.ts';

/** Makes a cover of the stage. One that fails does not fail the save. */
export async function upload_cover(signal: AbortSignal) {
  try {
    const image = await generate_preview(app_store.get_state().theatre_state.current_scene);
    if (!image) throw new Error('The stage gave no image.');
    const upload_code = UploadCode.PROJECT_COVER;
    return await upload_one(image, { bucket: 'static', is_base64: true, upload_code, signal });
  } catch (error) {
    if (signal.aborted || is_signed_out(error)) throw error;
    tell({ content: 'preview_save_error' });
    return get_client_config().resources.default_preview;
  }
}
