import './camera_window.css';
import { type PointerEvent, type ReactNode, useRef } from 'react';
import { clamp } from '#app/utils/numbers.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';

type CameraWindowProps = { title: string; on_close: () => void; children: ReactNode };

/** A program waits for it. It floats over the editor, which stays usable, and is dragged by its header. */
export function CameraWindow({ title, on_close, children }: CameraWindowProps) {
  const text = useText();
  const element = useRef<HTMLDivElement>(null);
  const grip = useRef({ x: 0, y: 0 });

  const take_hold = ({ target, currentTarget, clientX, clientY, pointerId }: PointerEvent) => {
    if (!element.current || (target as Element).closest('button')) return;
    const { left, top } = element.current.getBoundingClientRect();
    grip.current = { x: clientX - left, y: clientY - top };
    currentTarget.setPointerCapture(pointerId);
  };
  const follow = ({ currentTarget, clientX, clientY, pointerId }: PointerEvent) => {
    if (!element.current || !currentTarget.hasPointerCapture(pointerId)) return;
    const { style, offsetWidth, offsetHeight } = element.current;
    style.left = `${clamp(clientX - grip.current.x, 0, innerWidth - offsetWidth)}px`;
    style.top = `${clamp(clientY - grip.current.y, 0, innerHeight - offsetHeight)}px`;
    style.translate = 'none';
  };
  return (
    <div ref={element} className="camera-window" role="dialog" aria-label={text(title)} data-run-control>
      <header onPointerDown={take_hold} onPointerMove={follow}>
        <h2>{text(title)}</h2>
        <LegacyButton type="dark4" width={32} height={32} aria-label={text(sign_names.close)} on_click={on_close}>
          <Icon id="#iconicon_close" size={20} />
        </LegacyButton>
      </header>
      {children}
    </div>
  );
}

/** Stands in the place of the camera's image. */
export const CameraMask = ({ icon, children }: { icon: string; children: ReactNode }) => (
  <div className="camera-mask">
    <Icon id={icon} size={42} />
    <p>{children}</p>
  </div>
);
