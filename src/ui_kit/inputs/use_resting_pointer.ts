import { type MouseEvent, useEffect, useRef, useState } from 'react';

type Place = { x: number; y: number };

/** Where the pointer was `delay` ms after it came in; nothing before that and once it has left. */
export function useRestingPointer(delay = 1000) {
  const [rest_place, set_rest_place] = useState<Place>();
  const pointer = useRef<Place>({ x: 0, y: 0 });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const onMouseMove = ({ clientX, clientY }: MouseEvent) => {
    pointer.current = { x: clientX, y: clientY };
  };
  return {
    rest_place,
    events: {
      onMouseMove,
      onMouseEnter: (event: MouseEvent) => {
        onMouseMove(event);
        // It comes twice when something that lay over the element is removed.
        clearTimeout(timer.current);
        timer.current = setTimeout(() => set_rest_place(pointer.current), delay);
      },
      onMouseLeave: () => {
        clearTimeout(timer.current);
        set_rest_place(undefined);
      },
    },
  };
}
