import { useOwnFocus } from '#ui_kit/keep_focus.ts';
import { usePressOutside } from '#ui_kit/use_press_outside.ts';
import { painter_text } from '../painter_text.ts';
import { usePainter } from '../store/painter_store.ts';
import {
  copySelectedItems,
  deleteAllItems,
  deleteItems,
  pasteCopiedItems,
  selectAllItems,
} from '../tools/selection_commands.ts';
import { switchTool } from '../tools/toolset.ts';

/** Where the click was in the drawing area, that area's size, and the point of the drawing there. */
export type MenuPlace = { x: number; y: number; width: number; height: number; point: paper.Point };

/** As in the style sheet. */
const MENU = { width: 150, entry: 36, padding: 8 };

export function ContextMenu({ place: { x, y, width, height, point }, close }: { place: MenuPlace; close: () => void }) {
  const hasSelection = usePainter((state) => state.paper.selectedItems !== undefined);
  const canPaste = usePainter((state) => state.paper.copiedItems.length > 0);
  const menu = usePressOutside(true, close);
  useOwnFocus(menu, true);
  const paste = () => pasteCopiedItems(point);
  const copyAndPaste = () => {
    copySelectedItems();
    pasteCopiedItems();
  };
  const entries = Object.entries(
    hasSelection
      ? { copyAndPaste, copy: copySelectedItems, paste, selectAll: selectAllItems, delete: deleteItems }
      : { paste, selectAll: selectAllItems, deleteAll: deleteAllItems },
  );
  const menuHeight = entries.length * MENU.entry + 2 * MENU.padding;
  const choose = (run: () => void) => {
    switchTool('select');
    run();
    close();
  };
  return (
    <div
      ref={menu}
      role="menu"
      tabIndex={-1}
      className="painter-popover painter-menu painter-context-menu"
      style={{ left: width - x > MENU.width ? x : x - MENU.width, top: height - y > menuHeight ? y : y - menuHeight }}
      onKeyDown={({ key }) => key === 'Escape' && close()}
    >
      {entries.map(([id, run]) => (
        <button
          key={id}
          type="button"
          role="menuitem"
          disabled={id === 'paste' && !canPaste}
          onClick={() => choose(run)}
        >
          {painter_text(id)}
        </button>
      ))}
    </div>
  );
}
