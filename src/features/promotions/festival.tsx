import './promotions.css';
import { useEffect } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_fetch_tpx_by_url } from '#files/load/project_fetch_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import image from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { count_festival_shown } from './festival_showings.ts';
import { action_set_show_festival } from './festival_state.ts';

const SAMPLE_ID = '380';

const hide = () => app_store.dispatch(action_set_show_festival(false));

function open_sample() {
  hide();
  const url = get_client_config().about_links.sample;
  after_unsaved_question(() => app_store.dispatch(action_fetch_tpx_by_url({ url, origin: { sample_id: SAMPLE_ID } })));
}

export function FestivalComponent() {
  const text = useText();
  useEffect(count_festival_shown, []);
  return (
    <DialogFrame
      class_name="festival"
      close_btn={{ icon_id: '#iconicon_close', icon_size: 28 }}
      on_request_close={hide}
    >
      <button type="button" className="promotion-image" onClick={open_sample}>
        <img src={image} width={280} alt={text('project/activity')} />
      </button>
    </DialogFrame>
  );
}
