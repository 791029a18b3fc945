import './tutorial.css';
import { useEffect, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import cheer from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { fly_to_help } from '../fly_to_help.ts';
import { HelpHint } from './help_hint.tsx';
import { end_tutorial } from './start_tutorial.ts';
import { open_tutorial_lesson } from './tutorial_lesson.ts';
import image from './welcome.svg';

function Welcome({ on_start }: { on_start?(): void }) {
  const text = useText();
  return (
    <>
      <div className="tutorial-image">
        <img src={image} alt="" />
        <img src={cheer} alt="" />
      </div>
      <h2>{text('tutorial/card/title')}</h2>
      <p>{text('tutorial/card/text')}</p>
      <ZuiButton size="lg" width={220} dataReport="新手引导-弹窗-立即创作" onClick={on_start}>
        {text('tutorial/card/start')}
      </ZuiButton>
    </>
  );
}

function LeavingCard({ on_gone }: { on_gone(): void }) {
  const card = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it leaves once
  useEffect(() => fly_to_help(card.current, on_gone), []);
  return (
    <div ref={card} className="tutorial-card leaving" inert>
      <Welcome />
    </div>
  );
}

/** A card invites to the tutorial. After the card or the video, a hint may show where to find it again. */
export function TutorialContainer() {
  const text = useText();
  const [phase, set_phase] = useState<'card' | 'leaving' | 'video' | 'hint'>('card');

  function finish() {
    if (app_store.get_state().tutorial_state.should_show_tips) set_phase('hint');
    else end_tutorial();
  }
  function start() {
    if (is_save_running()) return;
    after_unsaved_question(() => {
      set_phase('video');
      open_tutorial_lesson(text('tutorial/video/title'), finish);
    });
  }
  function decline() {
    report_click('新手引导-弹窗-关闭');
    set_phase('leaving');
  }

  if (phase === 'video') return null;
  if (phase === 'hint') return <HelpHint on_ok={end_tutorial} />;
  if (phase === 'leaving') return <LeavingCard on_gone={finish} />;
  return (
    <DialogFrame class_name="tutorial-card" close_btn on_cancel={decline} on_request_close={() => {}}>
      <Welcome on_start={start} />
    </DialogFrame>
  );
}
