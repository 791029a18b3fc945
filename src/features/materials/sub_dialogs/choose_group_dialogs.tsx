/** The two dialogs that ask for the group into which a material goes. */

import { useEffect, useState } from 'react';
import { end_material_window_timer, report_material_up } from '#app/reports/analytics.ts';
import { split_file_name } from '#app/utils/files.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { show_compress_progress, show_resize_notice } from '#assets/images/compression_toasts.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { fetch_collected_group_name } from '../api/mall_api.ts';
import { duration_of, material_display_name, resource_urls_of } from '../material_item.ts';
import type { MaterialGroup, MaterialItem, MaterialType } from '../material_library.ts';
import { show_material_toast } from '../material_toast.ts';
import { is_broken_image, is_sound_file } from '../upload_checks.ts';
import { Chips } from '../view/chips.tsx';
import { TimesCollected } from '../view/mall_tiles.tsx';
import { MaterialPreview, SoundIcon, Thumbnail } from '../view/material_preview.tsx';
import { useSession } from '../view/session_context.ts';
import { SoundControl } from '../view/sound_control.tsx';
import { GroupPicker } from './group_picker.tsx';
import { SubDialogFrame, useCloseSubDialog } from './sub_dialog_frame.tsx';

const TITLE = 'material_dialog/dialog/choose_group';

const upload_report_names = { ROLE: '角色', BACKGROUND: '背景', AUDIO: '音乐' };
const upload_tags: [MaterialType, string][] = [
  ['ROLE', 'material_dialog/actor'],
  ['BACKGROUND', 'material_dialog/background'],
];

function MallPreview({ item }: { item: MaterialItem }) {
  const text = useText();
  const { author, copyright } = item;
  return (
    <>
      <MaterialPreview item={item} is_animated />
      {item.file_type === 'AUDIO' && (
        <SoundControl id="sub-dialog" url={resource_urls_of(item)[0] ?? ''} duration={duration_of(item)} />
      )}
      <b>{material_display_name(item.name)}</b>
      {author && (
        <>
          <TimesCollected count={item.n_collections} />
          <span className="material-author">
            <img src={author.avatar_url} alt="" />
            {author.nickname}
          </span>
        </>
      )}
      {copyright && (
        <small className="material-copyright">
          <b>{text('material_dialog/dialog/copyright_declaration')}</b>
          <span>{text('material_dialog/dialog/copyright_title')}</span>
          <span>{material_display_name(copyright.statement)}</span>
        </small>
      )}
    </>
  );
}

export function CollectDialog({ item }: { item: MaterialItem }) {
  const text = useText();
  const { transfers } = useSession();
  const close = useCloseSubDialog();
  const [group, set_group] = useState<MaterialGroup>();
  const [holder, set_holder] = useState('');
  useEffect(() => {
    if (item.is_collected) void fetch_collected_group_name(item.id).then(set_holder);
    return () => end_material_window_timer('Tavlon素材商城采集弹窗');
  }, [item]);
  const collect = () => {
    if (group) void transfers.collect(item, group);
    close();
  };
  return (
    <SubDialogFrame title={TITLE} preview={<MallPreview item={item} />}>
      {holder && (
        <p className="material-warning">
          <Icon id="#iconicon_jinggao" size={16} />
          <span>
            {text('material_dialog/dialog/existed')} <b>{holder}</b> {text('material_dialog/dialog/in_group')}
          </span>
        </p>
      )}
      <GroupPicker scene="采集" chosen={group} on_choose={set_group} />
      <ZuiButton width="100%" disable={!group} onClick={collect}>
        {text('material_dialog/dialog/collect')}
        <Icon id="#iconicn_coin" size={16} margin="0 4px 0 12px" />
        {(!item.is_collected && item.price) || 0}
      </ZuiButton>
    </SubDialogFrame>
  );
}

function FilePreview({ file }: { file: File }) {
  const [url, set_url] = useState<string>();
  useEffect(() => {
    const object_url = URL.createObjectURL(file);
    set_url(object_url);
    return () => URL.revokeObjectURL(object_url);
  }, [file]);
  if (!url) return null;
  return (
    <>
      {is_sound_file(file) ? (
        <>
          <SoundIcon id={file.name} />
          <SoundControl id="sub-dialog" url={url} />
        </>
      ) : (
        <Thumbnail url={url} />
      )}
      <b>{split_file_name(file.name).file_name}</b>
    </>
  );
}

/** The file as it is uploaded; nothing for an image that cannot be read. */
async function prepare_upload(file: File, type: MaterialType) {
  if (type === 'AUDIO') return file;
  if (await is_broken_image(file)) return undefined;
  const progress = show_compress_progress();
  progress.count(0, 1);
  const { image, is_resize } = await compress_image(file, type === 'ROLE' ? 'actor' : 'background');
  progress.close(true);
  if (is_resize) show_resize_notice();
  return new File([image], file.name, { type: image.type });
}

export function UploadDialog({ file }: { file: File }) {
  const text = useText();
  const { transfers } = useSession();
  const close = useCloseSubDialog();
  const [group, set_group] = useState<MaterialGroup>();
  const [type, set_type] = useState<MaterialType>(is_sound_file(file) ? 'AUDIO' : 'ROLE');
  const [is_preparing, set_is_preparing] = useState(false);
  useEffect(() => () => end_material_window_timer('Tavlon上传弹窗'), []);
  const upload = async () => {
    if (!group) return;
    report_material_up(upload_report_names[type]);
    set_is_preparing(true);
    const prepared = await prepare_upload(file, type);
    set_is_preparing(false);
    if (!prepared) return show_material_toast('upload_error/source_error', 'error');
    void transfers.upload(prepared, group, type);
    close();
  };
  return (
    <SubDialogFrame title={TITLE} preview={<FilePreview file={file} />}>
      <GroupPicker scene="上传" chosen={group} on_choose={set_group} />
      {type !== 'AUDIO' && (
        <Chips label="material_dialog/dialog/choose_tag" options={upload_tags} chosen={type} on_choose={set_type} />
      )}
      <ZuiButton width="100%" disable={!group || is_preparing} onClick={upload}>
        {text('material_dialog/dialog/upload')}
      </ZuiButton>
    </SubDialogFrame>
  );
}
