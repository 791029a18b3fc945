/*
 * Draws a sample as a button with its picture and title, plus a tag if it is an activity. Hovering
 * mounts `Preview` over the picture, and leaving removes it.
 */
import { useState } from 'react';
import { Icon, ThemedSpinner } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { localise } from '../localised_text.ts';
import { type SampleRecord, WorkKind } from './sample_api.ts';

/** Asks the image service for a small version. */
const THUMBNAIL = '?imageMogr2/thumbnail/!200x200r/blur/1x0/quality/100|imageslim';

/**
 * Shows a spinner until the image has loaded. The image is in the DOM but hidden meanwhile, so
 * that the browser fetches it and fires the events that move the state on.
 */
function Preview({ url }: { url: string }) {
  // After a failure both spinner and image are gone, which leaves the card's own picture in view.
  // Hovering again mounts a new preview that starts from 'loading'.
  const [state, set_state] = useState<'loading' | 'loaded' | 'failed'>('loading');
  return (
    <span className="sample-preview">
      {state === 'loading' && <ThemedSpinner />}
      <img
        src={url + THUMBNAIL}
        alt=""
        hidden={state !== 'loaded'}
        onLoad={() => set_state('loaded')}
        onError={() => set_state('failed')}
      />
    </span>
  );
}

/** Under the pointer it shows the sample running. */
export function SampleCard({ sample, on_click }: { sample: SampleRecord; on_click(): void }) {
  const text = useText();
  const [is_hovered, set_hovered] = useState(false);
  // Decides both the tag on the picture and the name under which a click is reported.
  const is_activity = sample.type === WorkKind.Activity;
  return (
    <button
      type="button"
      className="work-card sample-card"
      data-report-click={is_activity ? '作品弹窗-活动' : '作品弹窗-选中示例程序'}
      onClick={on_click}
      onMouseEnter={() => set_hovered(true)}
      onMouseLeave={() => set_hovered(false)}
    >
      <span className="work-card-image">
        <img src={localise(sample.background_url)} alt="" />
        {is_hovered && <Preview url={localise(sample.preview_url)} />}
        {is_activity && (
          <span className="work-card-label of-author">
            <Icon id="#icon_activity_tag" size={12} />
            {text('project/activity')}
          </span>
        )}
      </span>
      <span className="work-card-name">
        <b>{localise(sample.title)}</b>
      </span>
    </button>
  );
}
