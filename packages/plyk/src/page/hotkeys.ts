import type { BlockSvg } from '../drawing/view.ts';
import { runtime_data } from '../runtime_data.ts';
import { widget_div } from './widget_div.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

const is_typing = () => {
  const element = document.activeElement;
  return (
    element instanceof HTMLElement && (element.isContentEditable || /^(INPUT|TEXTAREA|SELECT)$/.test(element.tagName))
  );
};

/**
 * Keys mean what the user has turned to last. Undo is for the scripts wherever that is: nothing else can be undone. Scripts
 * can be pasted from elsewhere, too, as after choosing another actor, but not by whoever has just copied something else.
 */
export class Hotkeys {
  enabled = true;
  private readonly workspace: WorkspaceSvg;
  private is_turned_away = false;
  private has_copied_elsewhere = false;
  private readonly ended = new AbortController();

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
    const { signal } = this.ended;
    document.addEventListener('keydown', (event) => this.press(event), { signal });
    const options = { signal, capture: true };
    window.addEventListener('click', ({ target }) => this.turn_to(target as Element), options);
    window.addEventListener('keyup', ({ key, target }) => key === 'Tab' && this.turn_to(target as Element), options);
  }

  dispose() {
    this.ended.abort();
  }

  /** Whoever turns to something else on the page means that with the next Delete, not a block. */
  private turn_to(target: Element) {
    const is_of_blocks = this.workspace.injection_div.contains(target) || widget_div.DIV.contains(target);
    this.is_turned_away = !is_of_blocks;
    if (is_of_blocks) this.has_copied_elsewhere = false;
    if (!is_of_blocks && !runtime_data.editing) this.workspace.select(null);
  }

  private press(event: KeyboardEvent) {
    if (!this.enabled || event.defaultPrevented || is_typing() || this.is_meant_for_another()) return;
    const command = event.ctrlKey || event.metaKey;
    if (command && /^[cx]$/i.test(event.key)) this.has_copied_elsewhere = this.is_turned_away && !this.get_block();
    // Halfway through a drag only Escape has a meaning.
    if (this.workspace.gesture.is_dragging_block && event.key !== 'Escape') return;
    const action = command ? this.find_command(event) : this.find_action(event);
    if (action) {
      event.preventDefault();
      action();
    }
  }

  /** A page may show several workspaces: keys go to the one that has the focus, and to none behind a dialog. */
  private is_meant_for_another() {
    const focused = document.activeElement?.closest('.injectionDiv, [aria-modal=true]');
    return focused && focused !== this.workspace.injection_div;
  }

  private find_command(event: KeyboardEvent) {
    const { workspace } = this;
    const block = this.get_block();
    switch (event.key.toLowerCase()) {
      case 'z':
        return () => workspace.undo(event.shiftKey);
      case 'y':
        return () => workspace.undo(true);
      case 'v':
        if (this.is_turned_away && this.has_copied_elsewhere) return undefined;
        return () => workspace.clipboard.paste(...workspace.gesture.get_paste_place());
      case 'c':
        return block && (() => workspace.clipboard.copy([block]));
      case 'x':
        return (
          block &&
          (() => {
            workspace.clipboard.copy([block]);
            block.dispose();
          })
        );
      default:
        return undefined;
    }
  }

  private find_action(event: KeyboardEvent) {
    const block = this.get_block();
    switch (event.key) {
      case 'Escape':
        return this.find_exit();
      case 'Delete':
      case 'Backspace':
        return block && (() => block.dispose(true));
      default:
        return undefined;
    }
  }

  /** Gives up what is under way, or else closes the flyout. With neither the key is for others on the page. */
  private find_exit() {
    const { gesture, toolbox } = this.workspace;
    if (gesture.is_under_way || widget_div.is_open) {
      return () => {
        gesture.cancel();
        widget_div.hide();
      };
    }
    return toolbox?.closes_by_itself ? () => toolbox.close_by_itself() : undefined;
  }

  /** The selected block, unless it has to stay or keys are meant for what is open at it. */
  private get_block(): BlockSvg | undefined {
    const { selected } = this.workspace;
    return selected?.is_deletable() && !widget_div.is_open ? selected : undefined;
  }
}
