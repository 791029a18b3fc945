/*
 * Shows a dial or a slider beside a number and turns the place of the pointer into that number.
 * The store says what to show; without it nothing is rendered. `NumberController` owns the drag:
 * the dial or slider gives its `follow` a way to read an event, and spreads the handlers it gets
 * back on its own element. Numbers leave through `set_value`, with false during the drag and true
 * at its end.
 */
import './number_controller_popup.css';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { action_hide_controller, type ShownController } from './controller_state.ts';
import { read_dial, read_slider, SLIDER_LENGTH, slider_offset, to_dial_angle } from './controller_values.ts';
import type { Slider } from './inline_controller_tables.ts';
import { usePlaceBeside } from './popup.ts';

/** The dial or slider beside a number that is being typed. It goes when the typing ends. */
export function NumberControllerPopup() {
  const { shown } = useAppSelector((state) => state.controller_state);
  return shown && <NumberController shown={shown} />;
}

function NumberController({ shown }: { shown: ShownController }) {
  const { controller, value, set_value } = shown;
  // Only placed, without `useClosing`, which would take the focus and the keys away from the
  // typing.
  const element = usePlaceBeside(shown, 'middle');
  // While the hand is on the controller, its number counts.
  const [held, hold] = useState<number>();
  const dispatch = useDispatch();
  useEffect(() => {
    // The typing goes on: on a tablet it is the keyboard that makes the window smaller.
    const close = () => dispatch(action_hide_controller());
    window.addEventListener('resize', close);
    return () => window.removeEventListener('resize', close);
  }, [dispatch]);
  // `held` also tells whether a drag is on: while it is undefined, moves and releases do nothing.
  // It is compared with undefined because 0 is a number that can be held.
  const follow = (read: (event: PointerEvent<HTMLElement>) => number) => {
    const show = (event: PointerEvent<HTMLElement>) => {
      const now = read(event);
      hold(now);
      set_value(now, false);
    };
    return {
      onPointerDown(event: PointerEvent<HTMLElement>) {
        // With the capture, moves and the release still arrive here when the pointer has left the
        // element, so a drag can go on outside it.
        event.currentTarget.setPointerCapture(event.pointerId);
        show(event);
      },
      onPointerMove: (event: PointerEvent<HTMLElement>) => held !== undefined && show(event),
      onPointerUp(event: PointerEvent<HTMLElement>) {
        // Read once more from the release itself, so the final number is that of the last place
        // and not of the last move.
        if (held !== undefined) set_value(read(event), true);
        hold(undefined);
      },
      // No final number is sent; those already sent with false are not taken back here.
      onPointerCancel: () => hold(undefined),
    };
  };
  const number = held ?? value;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the number can be typed; this only keeps the typing open
    <div ref={element} className="number-controller" onMouseDown={(event) => event.preventDefault()}>
      {controller.type === 'angle' ? (
        <Dial angle={to_dial_angle(number)} face={controller.detail.angle_table_style} follow={follow} />
      ) : (
        <SliderBar value={number} slider={controller.detail} follow={follow} />
      )}
    </div>
  );
}

type Follow = (read: (event: PointerEvent<HTMLElement>) => number) => object;

function Dial({ angle, face, follow }: { angle: number; face: string; follow: Follow }) {
  const read = ({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) => {
    const { left, top, width, height } = currentTarget.getBoundingClientRect();
    // Counted from the middle, with y downwards: on a dial of 200 by 200 whose corner is at 0, 0,
    // a pointer at 150, 100 gives 50, 0.
    return read_dial(clientX - left - width / 2, clientY - top - height / 2);
  };
  // The sector between the zero line and the hand.
  const turned = `conic-gradient(from ${angle > 0 ? 90 - angle : 90}deg, #0003 ${Math.abs(angle)}deg, transparent 0)`;
  // CSS counts from the top and clockwise, while the angle counts from the right and upwards. So
  // 30 fills from 60 to 90 degrees and -30 from 90 to 120, and the hand turns by the negated
  // angle.
  return (
    <div className="dial" style={{ background: face }} {...follow(read)}>
      <div className="sector" style={{ background: turned }} />
      <Icon id="#iconzhuanpan1" size={184} class_name="face" />
      <div className="hand" style={{ rotate: `${-angle}deg` }}>
        <Icon id="#iconicon_zhuanpanzhizhen" size={25} />
      </div>
      <output>{angle}°</output>
    </div>
  );
}

function SliderBar({ value, slider, follow }: { value: number; slider: Slider; follow: Follow }) {
  const text = useText();
  const bar = useRef<HTMLDivElement>(null);
  const { text_left, text_right, scroll_light_style, scroll_dark_style, scroll_pointer_style } = slider;
  const offset = slider_offset(value, slider);
  const read = ({ clientX }: PointerEvent<HTMLElement>) => {
    // Measured on the bar, though the track has the handlers. Dividing by the width on screen
    // takes out the scale of the pop-up: the middle gives half of `SLIDER_LENGTH` at any size.
    const { left = 0, width = SLIDER_LENGTH } = bar.current?.getBoundingClientRect() ?? {};
    return read_slider(((clientX - left) / width) * SLIDER_LENGTH, slider);
  };
  return (
    <div className="slider">
      <span>{text(text_left)}</span>
      <div className="track" {...follow(read)}>
        <div
          ref={bar}
          className="bar"
          style={{ background: `linear-gradient(90deg, ${scroll_dark_style} ${offset}px, ${scroll_light_style} 0)` }}
        >
          <i style={{ left: offset, background: scroll_pointer_style }} />
        </div>
      </div>
      <span>{text(text_right)}</span>
    </div>
  );
}
