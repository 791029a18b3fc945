import type { RowItem } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { Field } from './field.ts';

const SIZE = 20;

/** A button on a block that gives it one more or one less of something. */
abstract class MutationButton extends Field {
  override field_type = 'FieldMutation';
  override serializable = false;
  protected abstract readonly sign: string;
  private disc: SVGCircleElement | undefined;

  abstract click(): void;

  override measure(): RowItem {
    return { shape: 'icon', width: SIZE, height: SIZE };
  }

  override init() {
    // With its role, the second press of a double click is for it alone.
    this.svg_group = svg_element('g', { class: 'blocklyMutationButton', role: 'button' });
    this.disc = svg_element('circle', { cx: SIZE / 2, cy: SIZE / 2, r: SIZE / 2 }, this.svg_group);
    const line = { d: this.sign, stroke: '#fff', 'stroke-width': 2, 'stroke-linecap': 'round' };
    svg_element('path', line, this.svg_group);
  }

  protected override render_() {
    this.move_group();
    this.disc?.setAttribute('fill', this.colours.dark);
  }

  override is_clickable() {
    return true;
  }

  override show_editor() {
    this.click();
  }
}

export class MutationAddButton extends MutationButton {
  protected readonly sign = 'M6 10h8M10 6v8';

  click() {
    const block = this.source_block;
    block?.workspace.change(() => block.addMutation?.());
  }
}

export class MutationRemoveButton extends MutationButton {
  protected readonly sign = 'M6 10h8';

  click() {
    const block = this.source_block;
    block?.workspace.change(() => block.removeMutation?.());
  }

  /** What stood in the place that goes may have found room only out of sight. */
  override show_editor() {
    const inside = (this.source_block as BlockSvg | null)?.get_children() ?? [];
    super.show_editor();
    for (const block of inside) if (!block.disposed && !block.parent_block) block.bring_into_view();
  }
}
