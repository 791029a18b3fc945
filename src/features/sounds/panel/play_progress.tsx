import { useEffect, useRef } from 'react';

/** Fills a row from the left as its sound plays, without rendering it again. */
export function PlayProgress({ get_progress }: { get_progress: () => number }) {
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let frame = requestAnimationFrame(function follow() {
      bar.current?.style.setProperty('scale', `${Math.min(get_progress(), 1)} 1`);
      frame = requestAnimationFrame(follow);
    });
    return () => cancelAnimationFrame(frame);
  }, [get_progress]);
  return <div ref={bar} className="audio-progress" />;
}
