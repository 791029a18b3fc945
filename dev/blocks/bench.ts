// What `npm run bench -- toolbox` runs inside this page.
import { install_blocks } from '#blocks/definitions/install_blocks.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { WorkspaceSvg } from '#plyk';

declare global {
  interface Window {
    toolbox_bench: ReturnType<typeof make_bench>;
  }
}

/** Milliseconds to give every block to the engine, for the first time. */
export function time_install() {
  const start = performance.now();
  install_blocks();
  return performance.now() - start;
}

export function make_bench(workspace: WorkspaceSvg, install_time: number) {
  const toolbox = workspace.get_toolbox();

  /** Milliseconds to open each category, its blocks drawn, by name. */
  function open_categories(): Record<string, number> {
    return Object.fromEntries(
      (toolbox?.items ?? []).map((item) => {
        toolbox?.clear_selection();
        const start = performance.now();
        toolbox?.set_selected_item(item);
        // The browser's own work on the new elements belongs to it.
        toolbox?.flyout.svg_root.getBoundingClientRect();
        return [item.get_name(), performance.now() - start];
      }),
    );
  }

  /** How often the toolbox is built anew when three extensions are switched on at once. */
  async function refreshes_for_three_switches(): Promise<number> {
    let count = 0;
    const update = workspace.update_toolbox;
    workspace.update_toolbox = (xml) => {
      count += 1;
      update.call(workspace, xml);
    };
    project_doc_ops.toolbox.set_toolbox_state({ video: true, camera: true, advanced: true });
    while (!toolbox?.items.some((item) => item.get_name() === 'video')) await new Promise(requestAnimationFrame);
    workspace.update_toolbox = update;
    return count;
  }

  return { install_time, open_categories, refreshes_for_three_switches };
}
