import { useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { is_gif_file } from '#app/utils/images.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { CoverType, type ProjectState } from '#document/project_state.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CoverEditor } from '../cover/cover_editor.tsx';
import { draw_crop } from '../cover/crop_view.tsx';
import { CENTRED, type Framing } from '../cover/framing.ts';
import { fetch_default_covers, fetch_recent_covers } from '../publishing_api.ts';
import { choose } from './release_choices.ts';

const SIZE = 362;

/** A cover that was never customized follows the work's screenshot. */
function cover_of({ if_default_cover, cover_url, cover_is_gif, preview }: ProjectState) {
  const is_custom = if_default_cover === CoverType.Customized && cover_url !== '';
  // The store's file names end with the type.
  const is_gif = is_custom && (cover_is_gif || /\.gif(\?|$)/i.test(cover_url));
  return { url: is_custom ? cover_url : preview, is_custom, is_gif };
}

/** The cover as it is uploaded. A GIF is taken whole, so that it stays animated. */
export async function get_cover_info(project: ProjectState, framing: Framing) {
  const { url, is_custom, is_gif } = cover_of(project);
  const is_framed = framing.scale !== CENTRED.scale || framing.x !== CENTRED.x || framing.y !== CENTRED.y;
  const if_default_cover = is_custom || is_framed ? CoverType.Customized : CoverType.Default;
  if (!is_gif) {
    const { image } = await compress_image(await draw_crop(url, framing, SIZE), 'cover');
    return { image, if_default_cover };
  }
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The cover cannot be read: ${response.status}`);
  return { image: new Blob([await response.blob()], { type: 'image/gif' }), if_default_cover };
}

type ReleaseCoverProps = { work_id: string; framing: Framing; on_frame(framing: Framing): void };

export function ReleaseCover({ work_id, framing, on_frame }: ReleaseCoverProps) {
  const text = useText();
  const project = useAppSelector((state) => state.project_state);
  const [default_covers, set_default_covers] = useState<string[]>([]);
  const [recent_covers, set_recent_covers] = useState<string[]>([]);
  useEffect(() => {
    fetch_default_covers().then(set_default_covers, console.warn);
    fetch_recent_covers(work_id).then(set_recent_covers, console.warn);
  }, [work_id]);
  const { url, is_gif } = cover_of(project);

  function take(cover_url: string, file?: File) {
    if (project.cover_url.startsWith('blob:')) URL.revokeObjectURL(project.cover_url);
    const if_default_cover = cover_url === project.preview ? project.if_default_cover : CoverType.Customized;
    choose({ cover_url, if_default_cover, cover_is_gif: file !== undefined && is_gif_file(file) });
    on_frame({ ...CENTRED, scale: framing.scale });
  }

  return (
    <CoverEditor
      url={url}
      size={SIZE}
      {...(is_gif ? { framing: CENTRED } : { framing, on_frame })}
      change={{ label: text('release_dialog/change_cover'), report: '发布-更改封面' }}
      upload={{
        label: `${text('release_dialog/upload_img')}/GIF`,
        report: '发布-上传',
        accept: '.jpg, .jpeg, .png, .svg, .bmp, .gif',
      }}
      sections={[
        { name: 'recent_cover', urls: recent_covers, report: '发布-最近使用' },
        { name: 'screen_shot_cover', urls: [project.preview], report: '发布-作品截图' },
        { name: 'default_cover', urls: default_covers, report: '发布-默认图片' },
      ]}
      on_choose={take}
    />
  );
}
