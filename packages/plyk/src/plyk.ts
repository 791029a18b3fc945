/** The one root object of the page. Services of other files are added as members here. */
import { Blocks, define_blocks_with_json_array, extensions, registry } from './definitions.ts';
import { di_container } from './di_container.ts';
import { events } from './event_service.ts';
import { json } from './json.ts';
import { Msg } from './messages.ts';
import type { Workspace } from './workspace.ts';
import { xml } from './xml.ts';

class PlykRoot {
  readonly Blocks = Blocks;
  readonly blocks_xml: Record<string, unknown> = Object.create(null);
  readonly version = '0.28.17';
  /** The workspace injected last; a dialog that injects another sets the old one back. */
  mainWorkspace: Workspace | undefined;
  readonly di_container = di_container;
  readonly events = events;
  readonly extensions = extensions;
  readonly Msg = Msg;
  readonly registry = registry;
  readonly xml = xml;
  readonly json = json;
  readonly define_blocks_with_json_array = define_blocks_with_json_array;
}

export const Plyk = new PlykRoot();
