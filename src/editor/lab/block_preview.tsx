import { useEffect, useRef } from 'react';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { is_block_notch_on } from '#blocks/engine/workspace/workspace_preferences.ts';
import { get_sprite_toolbox_categories } from '#blocks/toolbox/category_tables.ts';
import { type BlockSvg, Plyk, type WorkspaceSvg } from '#plyk';
import type { Card } from './lab_choice.ts';

/** The widest block decides, within these. */
const ZOOM = { startScale: 0.7, maxScale: 0.7, minScale: 0.2 };
/** In workspace units. */
const MARGIN = { left: 30, top: 20 };
const GAP = 12;

function preview_xml_of({ preview_xml, category }: Card): string {
  if (preview_xml || !category) return preview_xml?.() ?? '';
  const block_xml = get_block_xml_map();
  const { blocks = [] } = get_sprite_toolbox_categories()[category] ?? {};
  return blocks.map((type) => block_xml.get(type) ?? '').join('');
}

/** Injecting makes a workspace the main one, which a preview must never be. */
function inject_preview(container: Element): WorkspaceSvg {
  const { mainWorkspace } = Plyk;
  try {
    return Plyk.inject(container, { zoom: ZOOM, readOnly: true, notch: is_block_notch_on() });
  } finally {
    Plyk.mainWorkspace = mainWorkspace;
  }
}

function show_blocks(workspace: WorkspaceSvg, xml: string) {
  const blocks = Plyk.xml.dom_to_workspace(Plyk.xml.text_to_dom(`<xml>${xml}</xml>`), workspace) as BlockSvg[];
  let y = MARGIN.top;
  for (const block of blocks) {
    block.move_to(MARGIN.left, y);
    y += block.height + GAP;
  }
  const widest = Math.max(0, ...blocks.map(({ width }) => width));
  workspace.set_scale(workspace.get_view().width / (widest + 2 * MARGIN.left), { x: 0, y: 0 });
}

/** A card's real blocks, one below the other. */
export function BlockPreview({ card }: { card: Card }) {
  const container = useRef<HTMLDivElement>(null);
  const xml = preview_xml_of(card);
  useEffect(() => {
    if (!container.current) return;
    const workspace = inject_preview(container.current);
    Plyk.events.without(() => show_blocks(workspace, xml));
    return () => Plyk.events.without(() => workspace.dispose());
  }, [xml]);
  return <div className="block_image" ref={container} inert />;
}
