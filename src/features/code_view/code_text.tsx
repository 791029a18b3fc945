import './code_text.css';
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { tokenize } from './syntax_tokens.ts';

/** Px, as in the style sheet. */
const LINE_HEIGHT = 22;
/** Lines are coloured in runs of so many, from one run above the view to one below it. */
const RUN = 25;

/**
 * Code with line numbers. The whole text is there to be selected, in no colour; a coloured copy of the lines in view
 * lies below it, so that a long text costs little more than a short one.
 */
export function CodeText({ code }: { code: string }) {
  const lines = useMemo(() => code.replace(/\n$/, '').split('\n'), [code]);
  const scroller = useRef<HTMLDivElement>(null);
  const [first, set_first] = useState(0);
  const follow_scroll = () => {
    const run = Math.floor((scroller.current?.scrollTop ?? 0) / LINE_HEIGHT / RUN);
    set_first(Math.max(0, run - 1) * RUN);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: a shorter text scrolls by itself
  useLayoutEffect(follow_scroll, [code]);
  const shown = lines.slice(first, first + Math.ceil(screen.height / LINE_HEIGHT) + 3 * RUN);
  const place = { top: first * LINE_HEIGHT };
  return (
    <div className="code-text" ref={scroller} onScroll={follow_scroll}>
      <div className="code-text-numbers" style={{ width: `${Math.max(2, String(lines.length).length)}ch` }} aria-hidden>
        <pre style={place}>{shown.map((_, index) => first + index + 1).join('\n')}</pre>
      </div>
      <div className="code-text-lines">
        <pre className="code-text-colours" style={place} aria-hidden>
          {shown
            .flatMap((line) => [...tokenize(line), { text: '\n', kind: undefined }])
            .map(({ text, kind }, index) =>
              kind ? (
                // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text
                <span key={index} className={kind}>
                  {text}
                </span>
              ) : (
                text
              ),
            )}
        </pre>
        <pre className="code-text-plain">{code}</pre>
      </div>
    </div>
  );
}
