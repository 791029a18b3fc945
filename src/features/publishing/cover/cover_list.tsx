import { useRef, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { load_image_files } from '#app/utils/images.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { usePopup } from '#ui_kit/use_popup.ts';
import { useText } from '#ui_kit/use_text.ts';

export type CoverListProps = {
  /** Finished texts, with the names of their usage reports. */
  change: { label: string; report: string };
  upload: { label: string; report: string; accept: string };
  /** An empty one is left out. */
  sections: { name: 'recent_cover' | 'screen_shot_cover' | 'default_cover'; urls: string[]; report: string }[];
  /** An uploaded file comes with an object URL. */
  on_choose(url: string, file?: File): void;
};

/** The image as browsers can draw it. Tells the user why a file is refused. */
async function accepted_image(file: File) {
  const { files, unsupported, oversize } = await load_image_files([file]);
  if (files.length > 0) return files[0];
  const fault = unsupported.length ? 'image_type_notice' : oversize.length ? 'image_size_notice' : 'invalid_image';
  app_store.dispatch(show_toast({ content: `release_dialog/${fault}`, type: 'notice' }));
  return undefined;
}

/** The link that changes the cover, and the pop-up list of images that it opens. */
export function CoverList({ change, upload, sections, on_choose }: CoverListProps) {
  const text = useText();
  const [is_open, set_is_open] = useState(false);
  const holder = usePopup(is_open, close);
  const link = useRef<HTMLButtonElement>(null);

  function close() {
    link.current?.focus({ preventScroll: true });
    set_is_open(false);
  }

  function choose(url: string, file?: File) {
    close();
    on_choose(url, file);
  }

  async function take_file([file]: File[]) {
    const image = file && (await accepted_image(file));
    if (image) choose(URL.createObjectURL(image), image);
  }

  return (
    <div ref={holder} className="cover-change">
      <button
        ref={link}
        id="change_cover"
        type="button"
        aria-expanded={is_open}
        data-report-click={change.report}
        onClick={() => set_is_open(true)}
      >
        <Icon id="#icon_zaichuangzuo" size={16} />
        {change.label}
      </button>
      {is_open && (
        <div id="cover_list">
          <LegacyButton
            type="primary-outline"
            width="100%"
            height={36}
            data_report={upload.report}
            on_click={() => choose_files(upload.accept, take_file, false)}
          >
            {upload.label}
          </LegacyButton>
          {sections
            .filter(({ urls }) => urls.some(Boolean))
            .map(({ name, urls, report }) => (
              <section key={name}>
                <h4>{text(`release_dialog/${name}`)}</h4>
                {urls.map((url, index) => (
                  <button key={url} type="button" data-report-click={report} onClick={() => choose(url)}>
                    <img src={url} alt={`${text(`release_dialog/${name}`)} ${index + 1}`} crossOrigin="anonymous" />
                  </button>
                ))}
              </section>
            ))}
        </div>
      )}
    </div>
  );
}
