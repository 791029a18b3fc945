import { SignedOut } from '#app/ask_to_sign_in.ts';
import { UploadCode } from '#assets/resources/cdn_upload_constants.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';

/** Gives the image's URL. */
export async function upload_cover(image: Blob) {
  const url = await get_resource_manager().save_to_cdn(image, {
    file_type: image.type,
    bucket: 'static',
    file_url_real_time: true,
    upload_code: UploadCode.PROJECT_COVER,
  });
  if (!url) throw new SignedOut();
  return url;
}
