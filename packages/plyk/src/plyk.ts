/** The one root object of the page. Services of other files are added as members here. */
import { context_menu } from './context_menu.ts';
import { Blocks, define_blocks_with_json_array, extensions, registry } from './definitions.ts';
import { di_container } from './di_container.ts';
import { events } from './event_service.ts';
import { inject } from './inject.ts';
import type { InjectionOptions } from './injection_options.ts';
import { json } from './json.ts';
import { Msg } from './messages.ts';
import { runtime_data } from './runtime_data.ts';
import { init_shadows, shadows } from './shadows.ts';
import { block_color } from './theme.ts';
import { gen_uid } from './uid.ts';
import { widget_div } from './widget_div.ts';
import { WorkspaceDb } from './workspace_db.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';
import { xml } from './xml.ts';
import { dom_to_text, text_to_dom } from './xml_text.ts';
import { zh_hans } from './zh_hans.ts';

class PlykRoot {
  readonly Blocks = Blocks;
  readonly blocks_xml: Record<string, unknown> = Object.create(null);
  readonly version = '0.28.17';
  /** The workspace injected last; a dialog that injects another sets the old one back. */
  mainWorkspace: WorkspaceSvg | undefined;
  readonly di_container = di_container;
  readonly context_menu = context_menu;
  readonly events = events;
  readonly extensions = extensions;
  readonly Msg = Msg;
  readonly registry = registry;
  readonly runtime_data = runtime_data;
  readonly shadows = shadows;
  readonly workspace_db = new WorkspaceDb(() => this.mainWorkspace);
  readonly xml = xml;
  readonly json = json;
  readonly theme = { block_color };
  readonly widget_div = widget_div;
  readonly utils = {
    gen_uid,
    string_to_dom: text_to_dom,
    dom_to_string: dom_to_text,
    /** Closes menus and editors of fields, and unless it is to stay, a flyout that closes by itself. */
    hide_chaff: (keep_flyout = false) => {
      widget_div.hide();
      if (!keep_flyout) this.mainWorkspace?.toolbox?.close_by_itself();
    },
    /** To be called when the workspace's element has another size or the page another font. */
    svg_resize: (workspace: WorkspaceSvg) => workspace.resize(),
    /** The language of the texts that `Msg` is given; workspaces injected from now on are set in it. */
    set_language: (code: string) => {
      runtime_data.language = code;
    },
  };
  readonly define_blocks_with_json_array = define_blocks_with_json_array;

  constructor() {
    Object.assign(this.Msg, zh_hans);
    init_shadows(this);
  }

  /** Builds a workspace into a page element; from then on it is the main one. */
  inject(container: Element | string, options?: InjectionOptions) {
    this.mainWorkspace = inject(container, options);
    return this.mainWorkspace;
  }
}

export const Plyk = new PlykRoot();
