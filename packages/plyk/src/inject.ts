import { install_css } from './css.ts';
import type { InjectionOptions } from './injection_options.ts';
import { Scrollbars } from './scrollbars.ts';
import { WorkspaceSvg } from './workspace_svg.ts';

/** Builds a workspace into an element of the page, given itself or by its selector. */
export function inject(container: Element | string, options: InjectionOptions = {}): WorkspaceSvg {
  const parent = typeof container === 'string' ? document.querySelector(container) : container;
  if (!parent) throw new Error(`There is no element "${container}" to put the workspace into.`);
  install_css();
  const injection_div = document.createElement('div');
  injection_div.className = 'injectionDiv';
  parent.append(injection_div);
  const workspace = new WorkspaceSvg(injection_div, options);
  if (!options.readOnly && !options.disable) {
    workspace.scrollbar = new Scrollbars(workspace, injection_div);
  }
  workspace.draw();
  return workspace;
}
