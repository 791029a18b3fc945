import './waiting_dots.css';

/** One, two and three dots in turn after a text. They keep the room of three, so that the text stands still. */
export const WaitingDots = () => (
  <span className="waiting-dots" aria-hidden="true">
    ...
  </span>
);
