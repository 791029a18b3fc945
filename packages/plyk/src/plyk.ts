import { events } from './change/event_service.ts';
import { Blocks, define_blocks_with_json_array } from './definitions/definitions.ts';
import { extensions } from './definitions/extensions.ts';
import { Msg } from './definitions/messages.ts';
import { init_shadows, shadows } from './definitions/shadows.ts';
import { zh_hans } from './definitions/zh_hans.ts';
import { di_container } from './di_container.ts';
import { block_color, renderer } from './drawing/theme.ts';
import { registry } from './fields/field_registry.ts';
import { inject } from './inject.ts';
import type { InjectionOptions } from './injection_options.ts';
import { context_menu } from './page/context_menu.ts';
import { tooltip } from './page/tooltip.ts';
import { widget_div } from './page/widget_div.ts';
import type { WorkspaceSvg } from './page/workspace_svg.ts';
import { page_hooks } from './page_hooks.ts';
import { runtime_data } from './runtime_data.ts';
import { json } from './stored/json.ts';
import { xml } from './stored/xml.ts';
import { dom_to_text, text_to_dom } from './stored/xml_text.ts';
import { gen_uid } from './utils/uid.ts';

/** What a page has of the engine: the vocabulary of its blocks, its workspaces, and the services they share. */
class PlykRoot {
  readonly version = '0.28.17';

  // The vocabulary, to be filled before the first block is made

  readonly Blocks = Blocks;
  /** The engine's own. */
  readonly blocks_xml: Record<string, unknown> = Object.create(null);
  readonly shadows = shadows;
  readonly define_blocks_with_json_array = define_blocks_with_json_array;

  /** What the page's blocks do otherwise than the engine's. */
  readonly hooks = page_hooks;

  // Workspaces

  /** The workspace injected last; a dialog that injects another sets the old one back. */
  mainWorkspace: WorkspaceSvg | undefined;

  /** Builds a workspace into a page element, given itself or by its selector. It becomes the main one. */
  readonly inject = (container: Element | string, options?: InjectionOptions): WorkspaceSvg => {
    const workspace = inject(container, options);
    this.mainWorkspace = workspace;
    return workspace;
  };

  // Services: one of each for the page

  readonly di_container = di_container;
  readonly context_menu = context_menu;
  readonly events = events;
  readonly extensions = extensions;
  readonly Msg = Msg;
  readonly registry = registry;
  readonly runtime_data = runtime_data;
  readonly theme = { block_color, renderer };
  readonly tooltip = tooltip;
  readonly widget_div = widget_div;
  /** Finds blocks of the main workspace. */
  readonly workspace_db = {
    get_block_by_id: (id: string) => this.mainWorkspace?.get_block_by_id(id) ?? null,
  };
  readonly xml = xml;
  readonly json = json;
  readonly utils = {
    gen_uid,
    string_to_dom: text_to_dom,
    dom_to_string: dom_to_text,
    /** Closes menus and editors of fields, and unless it is to stay, a flyout that closes by itself. */
    hide_chaff: (keep_flyout = false) => {
      tooltip.hide();
      widget_div.hide();
      if (!keep_flyout) this.mainWorkspace?.toolbox?.close_by_itself();
    },
    /** To be called when the workspace's element has another size or the page another font. */
    svg_resize: (workspace: WorkspaceSvg) => {
      workspace.resize();
      const flyout = workspace.toolbox?.flyout;
      if (flyout?.is_visible()) flyout.workspace.resize();
    },
    /** The language of the texts that `Msg` is given; workspaces injected from now on are set in it. */
    set_language: (code: string) => {
      runtime_data.language = code;
    },
  };

  constructor() {
    Object.assign(this.Msg, zh_hans);
    init_shadows(this);
  }
}

export const Plyk = new PlykRoot();
