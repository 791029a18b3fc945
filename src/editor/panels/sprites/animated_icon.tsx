import './animated_icon.css';
import type { AnimationItem } from 'lottie-web';
import { useEffect, useRef } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { fetch_json } from '#app/http/fetch_json.ts';
import { load_once } from '#app/utils/load_once.ts';

const FOLDER = 'asset/lottie/';

/** The drawing from beside the page, else from the store's second copy of the page. */
const get_drawing = load_once((file: string) =>
  fetch_json(`./${FOLDER}${file}`).catch(() =>
    fetch_json(`${get_client_config().bk_creation_cdn_path}/tavlon/build/${FOLDER}${file}`),
  ),
);

/** A drawing that moves while `is_playing`, in the colour of the text around it. */
export function AnimatedIcon({ file, is_playing }: { file: string; is_playing: boolean }) {
  const place = useRef<HTMLSpanElement>(null);
  const animation = useRef<AnimationItem>(undefined);
  const plays = useRef(is_playing);
  useEffect(() => {
    plays.current = is_playing;
    animation.current?.[is_playing ? 'goToAndPlay' : 'goToAndStop'](0);
  }, [is_playing]);
  useEffect(() => {
    let is_wanted = true;
    const start = async () => {
      const [{ default: lottie }, animationData] = await Promise.all([
        import('lottie-web/build/player/lottie_light'),
        get_drawing(file),
      ]);
      if (!is_wanted || !place.current) return;
      const options = { container: place.current, renderer: 'svg', loop: true, autoplay: plays.current } as const;
      // The player writes into what it is given.
      animation.current = lottie.loadAnimation({ ...options, animationData: structuredClone(animationData) });
    };
    start().catch((error) => console.warn(`The icon ${file} cannot be shown`, error));
    return () => {
      is_wanted = false;
      animation.current?.destroy();
      animation.current = undefined;
    };
  }, [file]);
  return <span ref={place} className="animated-icon" aria-hidden="true" />;
}
