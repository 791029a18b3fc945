/*
 * Leads through the steps of the guide held in the store. The index picks the step, an effect
 * begins it and waits for its condition, and `advance` moves the index on. The curtain frames the
 * step's area first, and the bubble follows when the border's animation ends. The last step passes
 * control to `finish_guide`, which takes the guide out of the store.
 */
import { useCallback, useEffect, useState } from 'react';
import { app_events } from '#app/events/app_events.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { Plyk } from '#plyk';
import { hide_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { report_guide } from './current_guide.ts';
import { guide_commands } from './guide_commands.ts';
import { watch_guide_connections } from './guide_connect_checker.ts';
import { GuideCurtain } from './guide_curtain.tsx';
import { follow_area, INTRO_LAYOUT } from './guide_layout.ts';
import type { GuideStep, HighlightArea } from './guide_projects.ts';
import { GuideButton, GuideSpeechBubble } from './guide_speech_bubble.tsx';
import { finish_guide, guide_url } from './guide_v2_starter.ts';
import { return_covered_blocks } from './return_covered_blocks.ts';

/** Walks through the steps of the running guide. */
export function GuideV2Overlay() {
  const steps = useAppSelector((state) => state.tutorial_state.guide_v2?.steps) ?? [];
  const [index, set_index] = useState(0);
  // A bubble follows its highlight's frame.
  const [framed_index, set_framed_index] = useState(0);
  const step = steps[index];
  // Bound to its own index, so a second call within one step sets the same number and skips
  // nothing. It also stays the same between redraws, which would otherwise begin the step again.
  const advance = useCallback(() => set_index(index + 1), [index]);
  const { rect, bubble } = useLayout(step?.hightlight_area);
  useEffect(take_over_editor, []);
  // The old step's cleanup runs before the next step begins.
  useEffect(() => step && begin_step(step, index, advance), [step, index, advance]);
  if (!step) return null;
  // At the intro both indexes are 0, so its bubble shows without a border animation. After a move
  // to step 1 the bubble is gone until the new border ends and sets `framed_index` to 1.
  return (
    <>
      <GuideCurtain rect={rect} on_border_animation_end={() => set_framed_index(index)} />
      {framed_index === index && (
        <GuideSpeechBubble
          content={step.tips}
          style={bubble}
          class_name={step.is_intro && 'large'}
          video_url={step.video_url && guide_url(step.video_url)}
          step_info={step.is_intro ? undefined : { current: index, total: steps.length - 1 }}
        >
          {step.btn_text && <GuideButton on_click={advance}>{step.btn_text}</GuideButton>}
        </GuideSpeechBubble>
      )}
    </>
  );
}

/** Returns what gives the editor back. */
function take_over_editor() {
  report_guide('打开次数');
  const ignore = (event: KeyboardEvent) => event.preventDefault();
  window.addEventListener('keydown', ignore);
  return () => {
    window.removeEventListener('keydown', ignore);
    // One that was asked for during the guide would show now.
    app_store.dispatch(hide_context_menu());
  };
}

/** Returns what ends the wait for the step's condition. */
function begin_step({ commands = [], pass_condition, connect_blocks }: GuideStep, index: number, advance: () => void) {
  for (const command of commands) guide_commands[command]();
  report_guide(`步骤${index}`);
  if (pass_condition === 'START-WORK') {
    // Taken off again if the overlay goes first, or a later run would finish a guide that is no
    // longer open.
    app_events.once('start_work', finish_guide);
    return () => app_events.off('start_work', finish_guide);
  }
  const workspace = Plyk.mainWorkspace;
  // BUTTON steps end here, as the bubble's button moves them on.
  if (!workspace || !connect_blocks) return undefined;
  const end_returns = return_covered_blocks(workspace);
  const end_watch = watch_guide_connections(workspace, connect_blocks, advance);
  return () => {
    end_returns();
    end_watch();
  };
}

/**
 * The previous layout stays until the new area reports its own. Neighbouring steps need different
 * frames, since an unchanged one does not replay the animation that the bubble waits for.
 */
function useLayout(area?: HighlightArea) {
  const [layout, set_layout] = useState(INTRO_LAYOUT);
  useEffect(() => area && follow_area(area, set_layout), [area]);
  return layout;
}
