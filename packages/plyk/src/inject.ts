import { install_css } from './drawing/css.ts';
import { install_filters } from './drawing/definitions_svg.ts';
import type { InjectionOptions } from './injection_options.ts';
import { Scrollbars } from './page/scrollbars.ts';
import { WorkspaceSvg } from './page/workspace_svg.ts';
import { runtime_data } from './runtime_data.ts';
import { Toolbox } from './toolbox/toolbox.ts';

/** What a browser calls the languages, where it differs: it picks the forms of characters by it. */
const PAGE_LANGUAGES: Record<string, string> = { zh: 'zh-Hans', tw: 'zh-Hant' };

/** Builds a workspace into an element of the page, given itself or by its selector. */
export function inject(container: Element | string, options: InjectionOptions = {}): WorkspaceSvg {
  const parent = typeof container === 'string' ? document.querySelector(container) : container;
  if (!parent) throw new Error(`There is no element "${container}" to put the workspace into.`);
  install_css();
  install_filters();
  const injection_div = document.createElement('div');
  injection_div.className = 'injectionDiv';
  injection_div.lang = PAGE_LANGUAGES[runtime_data.language] ?? runtime_data.language;
  parent.append(injection_div);
  const workspace = new WorkspaceSvg(injection_div, options);
  if (workspace.can_scroll()) workspace.scrollbar = new Scrollbars(workspace);
  else injection_div.style.touchAction = 'auto';
  workspace.add_flyout = (configuration) => {
    workspace.toolbox = new Toolbox(workspace, configuration);
  };
  if (options.toolbox) workspace.add_flyout(options.toolbox);
  workspace.resize();
  workspace.draw();
  return workspace;
}
