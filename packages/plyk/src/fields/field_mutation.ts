import { Field } from '../field.ts';

/** A button on a block that gives it one more or one less of something. */
class MutationButton extends Field {
  override field_type = 'FieldMutation';
  override serializable = false;
}

export class MutationAddButton extends MutationButton {
  click() {
    const block = this.source_block;
    block?.workspace.change(() => block.addMutation?.());
  }
}

export class MutationRemoveButton extends MutationButton {
  click() {
    const block = this.source_block;
    block?.workspace.change(() => block.removeMutation?.());
  }
}
