import './table.css';
import type { ReactNode, RefObject } from 'react';
import { useVisibleRows } from '#ui_kit/lists/use_visible_rows.ts';

/** As in table.css. */
const ROW_HEIGHT = 36;

type TableRowsProps = {
  scroller: RefObject<HTMLDivElement | null>;
  head: ReactNode;
  count: number;
  row(index: number): ReactNode;
};

/** A table that may have thousands of rows: only those in sight are drawn, under a head that stays. */
export function TableRows({ scroller, head, count, row }: TableRowsProps) {
  const { first, last, on_scroll } = useVisibleRows(scroller, ROW_HEIGHT, count);
  const shown = Array.from({ length: Math.max(0, last - first) }, (_, index) => first + index);
  return (
    <div ref={scroller} className="ai-lab-table" onScroll={on_scroll}>
      <div className="ai-lab-row head">{head}</div>
      <div style={{ height: count * ROW_HEIGHT, paddingTop: first * ROW_HEIGHT }}>
        {shown.map((index) => (
          <div key={index} className={index % 2 ? 'ai-lab-row odd' : 'ai-lab-row'}>
            {row(index)}
          </div>
        ))}
      </div>
    </div>
  );
}
