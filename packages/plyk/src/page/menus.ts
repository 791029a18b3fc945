/** What can be chosen for a block and for the workspace. The editor says which entries, in which order. */

import { events } from '../change/event_service.ts';
import { ContextMenuOptionEvent } from '../change/events.ts';
import { Msg } from '../definitions/messages.ts';
import type { BlockSvg } from '../drawing/view.ts';
import type { MenuEntry, MenuItem } from '../injection_options.ts';
import { BlockOptionType, BlockVisibility, WorkspaceOptionType } from '../interfaces.ts';
import { context_menu } from './context_menu.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

/**
 * Makes the entry for an option type. It runs when the menu opens, so text and `enabled` are of
 * that moment, while the callback runs at the choice.
 */
type Builders<Target> = Record<string, (target: Target, event: MouseEvent) => MenuEntry>;

/**
 * A key without a message stands for itself. Only the first %1 is replaced: "Delete %1 blocks"
 * with 3 gives "Delete 3 blocks", and 0 is shown as 0.
 */
const text_of = (key: string, number?: number) => (Msg[key] ?? key).replace('%1', String(number ?? ''));

const block_entries: Builders<BlockSvg> = {
  [BlockOptionType.COPY_AND_PASTE]: (block) => ({
    text: text_of('COPY_AND_PASTE'),
    name: 'copy_and_paste',
    enabled: block.is_deletable(),
    // With `true` the copy is placed from where the block lies, and the page position is only
    // handed on to the editor's pre_paste. The block stays in the clipboard and can be pasted
    // again.
    callback: () => {
      block.workspace.clipboard.copy([block]);
      block.workspace.clipboard.paste(block.get_page_position(), true);
    },
  }),
  [BlockOptionType.COPY]: (block) => ({
    text: text_of('DUPLICATE_BLOCK'),
    name: 'copy',
    enabled: block.is_deletable(),
    callback: () => block.workspace.clipboard.copy([block]),
  }),
  // Only null means that there is no comment. An empty one counts as a comment and gets the entry
  // that removes it.
  [BlockOptionType.ADD_COMMENT]: (block) =>
    block.get_comment_text() === null
      ? {
          text: text_of('ADD_COMMENT'),
          name: 'add_comment',
          enabled: !block.collapsed,
          callback: () => {
            // The text is read again at the choice, so a comment that has come since the menu
            // opened keeps its words.
            block.set_comment_text(block.get_comment_text() ?? '');
            block.edit_comment();
          },
        }
      : {
          text: text_of('REMOVE_COMMENT'),
          name: 'remove_comment',
          enabled: true,
          callback: () => block.set_comment_text(null),
        },
  [BlockOptionType.COLLAPSE]: (block) => ({
    text: text_of(block.collapsed ? 'EXPAND_BLOCK' : 'COLLAPSE_BLOCK'),
    name: block.collapsed ? 'expand' : 'collapse',
    enabled: true,
    callback: () => block.set_collapsed(!block.collapsed),
  }),
  // The blocks below move up: one step is taken out of a script, not the rest of it.
  [BlockOptionType.DELETE]: (block) => ({
    text: text_of('DELETE_BLOCK'),
    name: 'delete',
    enabled: block.is_deletable(),
    callback: () => block.dispose(true),
  }),
};

/** Hidden stacks are neither counted, copied nor deleted: the user does not know of them. */
const shown_stacks = (workspace: WorkspaceSvg) =>
  workspace.get_top_blocks(true).filter((block) => block.get_visibility() !== BlockVisibility.HIDDEN);

/**
 * Counts the blocks inside the stacks too, but not shadows: a stack of three with a shadow in one
 * of them, and a lone block beside it, make 4.
 */
const count_blocks = (workspace: WorkspaceSvg) =>
  shown_stacks(workspace)
    .flatMap((first) => first.get_descendants())
    .filter((block) => !block.is_shadow()).length;

/**
 * Only the first block of a stack is asked; those that hang on it have no say.
 */
const deletable_stacks = (workspace: WorkspaceSvg) => shown_stacks(workspace).filter((block) => block.is_deletable());

const workspace_entries: Builders<WorkspaceSvg> = {
  // The place is that of the click that opened the menu, not of the click on the entry.
  [WorkspaceOptionType.PASTE]: ({ clipboard }, { clientX, clientY }) => ({
    text: text_of('PASTE'),
    name: 'paste',
    enabled: !clipboard.is_empty(),
    callback: () => clipboard.paste([clientX, clientY]),
  }),
  [WorkspaceOptionType.CLEAN_UP]: (workspace) => ({
    text: text_of('CLEAN_UP'),
    name: 'clean_up',
    enabled: workspace.get_top_blocks().length > 0,
    callback: () => workspace.clean_up(),
  }),
  [WorkspaceOptionType.COPY_ALL]: (workspace) => ({
    text: text_of('COPY_ALL', count_blocks(workspace)),
    name: 'copy_all',
    enabled: deletable_stacks(workspace).length > 0,
    // The stacks are gathered anew at the choice. Each becomes a script of its own in the
    // clipboard, so pasting several goes through pre_paste_extend and not pre_paste.
    callback: () => workspace.clipboard.copy(deletable_stacks(workspace)),
  }),
  [WorkspaceOptionType.DELETE_ALL]: (workspace) => ({
    text: text_of('DELETE_X_BLOCKS', count_blocks(workspace)),
    name: 'delete_all',
    enabled: deletable_stacks(workspace).length > 0,
    callback: () => {
      // Other scripts may have come by the time of the answer: only these go.
      const stacks = deletable_stacks(workspace);
      workspace.options.confirm(text_of('DELETE_ALL_BLOCKS', count_blocks(workspace)), () => {
        workspace.change(() => {
          // Without `true`, unlike the entry for one block: the whole stack goes and nothing moves
          // up.
          for (const block of stacks) block.dispose();
        });
      });
    },
  }),
  [WorkspaceOptionType.GLOBAL_COMMENT]: (workspace, { clientX, clientY }) => ({
    text: text_of('GLOBAL_COMMENT'),
    name: 'global_comment',
    enabled: true,
    callback: () => workspace.add_note(workspace.from_page(clientX, clientY)),
  }),
};

/**
 * Turns the editor's lists of items into entries and opens them as a menu. Both kinds of menu go
 * through show(), which wraps each entry so that its choice is reported.
 */
export class Menus {
  private readonly workspace: WorkspaceSvg;

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
  }

  show_for_block(block: BlockSvg, event: MouseEvent) {
    this.show('block', this.workspace.options.context_menu.block, block_entries, block, event);
  }

  show_for_workspace(event: MouseEvent) {
    this.show('workspace', this.workspace.options.context_menu.workspace, workspace_entries, this.workspace, event);
  }

  /**
   * Keeps the order of `items`. An item is either a function of the editor, called with the
   * target, or a key into `builders`. A key without a builder, or a function that gives nothing,
   * leaves no entry; if none is left, no menu opens.
   */
  private show<Target extends BlockSvg | WorkspaceSvg>(
    source: 'block' | 'workspace',
    items: MenuItem<Target>[],
    builders: Builders<Target>,
    target: Target,
    event: MouseEvent,
  ) {
    const entries = items.flatMap((item) => {
      const entry = typeof item === 'function' ? item(target) : builders[item]?.(target, event);
      // For the workspace no id is passed, as target.id would be that of the workspace, which the
      // event carries already.
      return entry ? [this.reporting(source, entry, source === 'block' ? target.id : undefined)] : [];
    });
    context_menu.show(event, entries);
  }

  /** The choice is reported before it takes effect: it may remove the block. */
  private reporting(source: 'block' | 'workspace', entry: MenuEntry, block_id?: string): MenuEntry {
    return {
      ...entry,
      // By now the menu is closed, since make_menu_item() hides it before it calls this. The
      // editor's own entries are reported in the same way, under their `name`.
      callback: () => {
        events.fire(new ContextMenuOptionEvent(this.workspace.id, source, entry.name, block_id));
        entry.callback();
      },
    };
  }
}
