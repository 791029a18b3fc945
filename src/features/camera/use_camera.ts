import { useEffect, useRef, useState } from 'react';
import { play_camera } from './camera_stream.ts';

/** Shows the camera in the element of `video` for as long as the component is mounted. */
export function useCamera(on_failure: (error: Error) => void) {
  const video = useRef<HTMLVideoElement>(null);
  const [status, set_status] = useState<'starting' | 'ready' | 'failed'>('starting');
  useEffect(() => {
    if (!video.current) return;
    const mounted = new AbortController();
    play_camera(video.current, mounted.signal).then(
      () => set_status('ready'),
      (error) => {
        if (mounted.signal.aborted) return;
        set_status('failed');
        on_failure(error);
      },
    );
    return () => mounted.abort();
  }, [on_failure]);
  return { video, status };
}
