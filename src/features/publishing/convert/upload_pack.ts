import { with_user } from '#app/ask_to_sign_in.ts';
import { to_backup_url } from '#app/config/cdn_hosts.ts';
import { generate_tpxc } from '#document/builders/generate_tpxc.ts';
import { upload_document } from '#features/cloud/save/cloud_save_steps.ts';
import { with_resource_data } from '#files/save/saved_resources.ts';
import { upload_cover } from '../cover/upload_cover.ts';
import type { UploadPack } from './conversion.ts';

const MAX_MEGABYTES = 29;

/** Uploads the open work compiled, with its images and sounds inside: the executable runs without a network. */
export async function upload_pack(
  work_id: string,
  name: string,
  draw_icon: () => Promise<Blob>,
): ReturnType<UploadPack> {
  const document = { ...(await with_resource_data(generate_tpxc())), project_name: name };
  const work_size = Math.ceil(JSON.stringify(document).length / 2 ** 20);
  if (work_size > MAX_MEGABYTES) return { work_size };
  return with_user(async () => {
    const tpxc_url = to_backup_url(await upload_document(document, 'json'));
    return { tpxc_url, work_id, icon_url: await upload_cover(await draw_icon()), name };
  });
}
