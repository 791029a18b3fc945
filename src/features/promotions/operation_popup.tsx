import './promotions.css';
import { useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { open_url } from '#app/utils/navigation.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { ProgressCircle } from '#ui_kit/progress/progress_circle.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';

const SHOWN_KEY = 'lastest_show_act_id';
const START_DELAY = 1000;
const TICK = 50;
const TICKS = 100;

/** Counts up from 0 while its component is mounted. */
function useTicks(interval: number) {
  const [ticks, set_ticks] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => set_ticks((count) => count + 1), Math.max(TICK, interval));
    return () => clearInterval(timer);
  }, [interval]);
  return ticks;
}

function CountDown({ color, on_end }: { color: string; on_end: () => void }) {
  const left = Math.max(0, TICKS - 1 - useTicks(TICK));
  useEffect(() => {
    if (left === 0) on_end();
  }, [left, on_end]);
  return (
    <span className="promotion-corner" style={{ color }}>
      <ProgressCircle
        progress={left}
        size="28"
        lineWidth="30"
        bgColor="#fff"
        progressColor={color}
        showPercentage={false}
      />
      <b>{Math.ceil((left * TICK) / 1000)}</b>
    </span>
  );
}

/** All images stay loaded, so that none flickers. */
function Carousel({ urls, interval, alt }: { urls: string[]; interval: number; alt: string }) {
  const current = useTicks(interval) % urls.length;
  // biome-ignore lint/suspicious/noArrayIndexKey: an image may come twice.
  return urls.map((url, index) => <img key={index} src={url} alt={alt} hidden={index !== current} />);
}

/** The maker's current event, in a corner of the workspace. A new one unfolds once by itself. */
export function OperationPopup() {
  const text = useText();
  const { workspace_act, lastest_act_update_id } = useAppSelector((state) => state.header_state.operation_data);
  const { cover_url, act_url, frame_rate, count_color, icon } = workspace_act;
  const [view, set_view] = useState<'icon' | 'count_down' | 'open'>('icon');
  useEffect(() => {
    if (page_storage.get(SHOWN_KEY) === String(lastest_act_update_id)) return;
    const timer = setTimeout(() => set_view('count_down'), START_DELAY);
    return () => clearTimeout(timer);
  }, [lastest_act_update_id]);
  function collapse() {
    page_storage.set(SHOWN_KEY, lastest_act_update_id);
    set_view('icon');
  }

  const name = text('header/operation_entry');
  if (view === 'icon') {
    return (
      <button type="button" className="operation-popup promotion-image" onClick={() => set_view('open')}>
        <img src={icon} width={56} alt={name} />
      </button>
    );
  }
  return (
    <div className="operation-popup">
      {view === 'open' && <div className="promotion-mask" aria-hidden="true" onClick={collapse} />}
      <button type="button" className="promotion-image" onClick={() => open_url(act_url)}>
        <Carousel urls={cover_url} interval={frame_rate} alt={name} />
      </button>
      {view === 'open' ? (
        <button type="button" className="promotion-corner" aria-label={text(sign_names.close)} onClick={collapse}>
          <Icon id="#iconicon_close" size={16} />
        </button>
      ) : (
        <CountDown color={`#${count_color || '75CBF0'}`} on_end={collapse} />
      )}
    </div>
  );
}
