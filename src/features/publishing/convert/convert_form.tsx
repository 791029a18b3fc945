import { useEffect, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { check_name } from '#document/naming/name_rules.ts';
import { ZuiHoverTips } from '#ui_kit/tips/zui_hover_tips.tsx';
import { Icon, IntlInput, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CoverEditor } from '../cover/cover_editor.tsx';
import { CENTRED } from '../cover/framing.ts';
import { fetch_pack_limit } from './packaging_api.ts';
import { convert_text, ICON_SIZE, start_conversion } from './running_conversion.ts';

const DEFAULT_ICONS = Array.from({ length: 8 }, (_, index) => `./asset/covers/${index + 1}.png`);

/** Asks for the executable's icon and name. */
export function ConvertForm() {
  const text = useText();
  const { work_id, work_name, preview } = useAppSelector((state) => state.project_state);
  const [icon, set_icon] = useState({ url: preview || (DEFAULT_ICONS[0] ?? ''), framing: CENTRED });
  const [{ name, accepted }, set_name] = useState({ name: work_name, accepted: work_name });
  const [times, set_times] = useState(0);
  useEffect(() => void fetch_pack_limit().then(set_times), []);

  function accept_name() {
    const cleaned = check_name(name, accepted).name;
    set_name({ name: cleaned, accepted: cleaned });
  }

  function convert() {
    if (!name) app_store.dispatch(show_toast({ content: convert_text('exe_name_empty') }));
    else if (work_id) start_conversion({ work_id, name, icon, is_last: times === 1 });
  }

  return (
    <div className="convert-form">
      <section>
        <h3>{text(convert_text('exe_work_logo'))}</h3>
        <CoverEditor
          {...icon}
          size={ICON_SIZE}
          on_frame={(framing) => set_icon({ ...icon, framing })}
          change={{ label: text(convert_text('change_work_logo')), report: '转换为exe格式-更改logo图片' }}
          upload={{
            label: text(convert_text('upload_type')),
            report: '转换为exe格式-上传',
            accept: '.jpg, .jpeg, .png',
          }}
          sections={[
            { name: 'screen_shot_cover', urls: [preview], report: '转换为exe格式-作品截图' },
            { name: 'default_cover', urls: DEFAULT_ICONS, report: '转换为exe格式-默认图片' },
          ]}
          on_choose={(url, file) => set_icon({ url, framing: { ...CENTRED, scale: file ? icon.framing.scale : 1 } })}
        />
      </section>
      <section>
        <h3>{text(convert_text('exe_work_name'))}</h3>
        <IntlInput
          autofocus
          width={296}
          height={36}
          max_length={20}
          placeholder={convert_text('exe_work_name_placeholder')}
          value={name}
          on_change={({ currentTarget }) => set_name({ name: currentTarget.value, accepted })}
          on_blur={accept_name}
        />
        <p>{text(convert_text('exe_match_system'))}</p>
        <footer>
          <LegacyButton
            type="primary"
            width={296}
            height={36}
            disable={times === 0}
            data_report="档转坊-转换"
            on_click={convert}
          >
            {text(convert_text('convert'))}
          </LegacyButton>
          <p>
            {text(convert_text('convert_times_left'), { times })}
            <ZuiHoverTips tips={text(convert_text('convert_times_tips'))}>
              <Icon id="#icon_chaxun" size={14} />
            </ZuiHoverTips>
          </p>
        </footer>
      </section>
    </div>
  );
}
