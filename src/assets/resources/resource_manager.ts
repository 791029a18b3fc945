import { CdnUploader, type CdnUploadOptions, type Uploadable } from './cdn_uploader.ts';
import { LocalResourceCache } from './local_resource_cache.ts';
import { describe_upload_error } from './upload_reports.ts';

/** The only way to the content-delivery store and to the local resource cache. */
export class ResourceManager extends LocalResourceCache {
  private readonly uploader = new CdnUploader();

  save_to_cdn(data: Uploadable, options: CdnUploadOptions): Promise<string>;
  save_to_cdn(data: Uploadable[], options: CdnUploadOptions): Promise<string | string[]>;
  async save_to_cdn(data: Uploadable | Uploadable[], options: CdnUploadOptions): Promise<string | string[]> {
    try {
      return await this.uploader.save_to_cdn(data as Uploadable, options);
    } catch (error) {
      console.error('An upload failed', describe_upload_error(error));
      throw error;
    }
  }
}

let shared: ResourceManager | undefined;

export function get_resource_manager(): ResourceManager {
  shared ??= new ResourceManager();
  return shared;
}
