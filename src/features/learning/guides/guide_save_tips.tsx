/** What the mascot says after a guide: save the work, then go on learning. */
import './guide_save_tips.css';
import { useEffect, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { open_base_tutorial_dialog } from '../courses/open_course_list.ts';
import { set_tutorial_state } from '../tutorial_state.ts';
import { report_guide } from './current_guide.ts';
import { GuideButton, GuideSpeechBubble } from './guide_speech_bubble.tsx';

/** The click that stops the program is not to close the tip unread. */
const GUIDE_SAVE_TIP_GRACE = 5000;
/** From the middle of the arrow to the tip's right edge. */
const ARROW_INSET = 56;

/** The button's distance from the right edge depends on the language, and on whether the user is signed in. */
function place_under_save_button() {
  const button = document.getElementById('tv4-save-btn')?.getBoundingClientRect();
  return button ? innerWidth - button.left - button.width / 2 - ARROW_INSET : 0;
}

function close_on_click() {
  report_guide('保存引导');
  const shown_at = Date.now();
  function close({ target }: Event) {
    const is_in = (selector: string) => target instanceof Element && target.closest(selector);
    const is_read = Date.now() - shown_at >= GUIDE_SAVE_TIP_GRACE;
    if (is_in('#tv4-save-btn') || (is_read && is_in('#content_blockly'))) {
      app_store.dispatch(set_tutorial_state({ show_save_tip: undefined }));
    }
  }
  window.addEventListener('click', close, true);
  return () => window.removeEventListener('click', close, true);
}

export function GuideSaveTip() {
  useEffect(close_on_click, []);
  const [right] = useState(place_under_save_button);
  return (
    <GuideSpeechBubble class_name="save-tip" style={{ right }} content="好棒的作品，保存后不会丢失哦！" show_arrow />
  );
}

function answer(choice: string) {
  report_click(`新人-${choice}`);
  app_store.dispatch(set_tutorial_state({ show_save_success_tip: undefined }));
}

function open_courses() {
  answer('去看教程');
  open_base_tutorial_dialog();
}

export function GuideSaveSuccessTip() {
  const content = (
    <>
      <h2>保存成功</h2>
      维莫拉还为你准备了很多教程，入门创作很简单。
    </>
  );
  return (
    <GuideSpeechBubble class_name="save-success-tip" content={content}>
      <GuideButton type="secondary" on_click={() => answer('自己探索')}>
        自己探索
      </GuideButton>
      <GuideButton on_click={open_courses}>去看教程</GuideButton>
    </GuideSpeechBubble>
  );
}
