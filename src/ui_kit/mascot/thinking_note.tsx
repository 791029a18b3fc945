import './thinking_note.css';
import type { ReactNode } from 'react';
import thinking from './velmora_think.svg';

/** Stands in the middle of a place that is empty, or still waiting, and says why. */
export const ThinkingNote = ({ children }: { children: ReactNode }) => (
  <p className="thinking-note" role="status">
    <img src={thinking} alt="" width={88} />
    {children}
  </p>
);
