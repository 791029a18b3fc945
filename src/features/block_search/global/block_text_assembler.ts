import { type BlockConnection, type BlockDataJson, type BlockRecord, type Field, Plyk, Workspace } from '#plyk';
import { markers } from './display_text.ts';

export type BlockText = { text_to_be_displayed: string; colour: string };

/** A block's own words, or what is still to be filled in: the content of an input, or what was typed into a field. */
type Piece = string | { input_name: string } | { field_name: string };
type Template = { pieces: Piece[]; colour: string };

const bracketed = (text: string) => markers.LeftBracket + text + markers.RightBracket;
/** Numbers, also those with a dial or slider beside them, and texts. */
const TYPED = ['FieldNumber', 'field_number_tavlon', 'FieldTextInput'];

const ELLIPSIS = bracketed(markers.Dot.repeat(3));

/** Reads what stored blocks of any entity say, by building each kind once in a workspace that is never drawn. */
export class BlockTextAssembler {
  private readonly workspace = new Workspace();
  private readonly templates = new Map<string, Template>();
  /** "type field". What is typed changes no shape, so blocks that differ only in it share a template. */
  private readonly typed_fields = new Set<string>();
  private readonly names: ReadonlyMap<string, string>;

  /** `names`: of the project's things by id. Menus offer only those of the entity that is being edited. */
  constructor(names: ReadonlyMap<string, string>) {
    this.names = names;
  }

  /** Values in its slots are part of the text; other blocks inside it are three dots. */
  assemble_text(record: BlockRecord, data: BlockDataJson): BlockText {
    const { pieces, colour } = this.template_of(record);
    const children = Object.entries(data.connections[record.id] ?? {});
    const text_in = (input_name: string) => {
      const [id = ''] = children.find(([, link]) => link.type === 'input' && link.input_name === input_name) ?? [];
      const child = data.blocks[id];
      if (!child) return '';
      const is_value = child.is_shadow && child.type !== 'logic_empty';
      return is_value ? this.assemble_text(child, data).text_to_be_displayed : ELLIPSIS;
    };
    const texts = pieces.map((piece) => {
      if (typeof piece === 'string') return piece;
      return 'input_name' in piece ? text_in(piece.input_name) : bracketed(record.fields[piece.field_name] ?? '');
    });
    return { text_to_be_displayed: texts.join(''), colour };
  }

  /** What hangs on a block, as one reads it: what is inside, from the first input on, and then what is below. */
  children_of(record: BlockRecord, data: BlockDataJson): BlockRecord[] {
    const inputs = this.template_of(record).pieces.map(
      (piece) => typeof piece === 'object' && 'input_name' in piece && piece.input_name,
    );
    const place = (link: BlockConnection) => (link.type === 'next' ? inputs.length : inputs.indexOf(link.input_name));
    return Object.entries(data.connections[record.id] ?? {})
      .sort(([, a], [, b]) => place(a) - place(b))
      .flatMap(([id]) => data.blocks[id] ?? []);
  }

  dispose() {
    this.workspace.dispose();
  }

  private template_of(record: BlockRecord): Template {
    const chosen = Object.entries(record.fields).filter(([name]) => !this.typed_fields.has(`${record.type} ${name}`));
    const key = JSON.stringify([record.type, record.mutation, chosen]);
    let template = this.templates.get(key);
    if (!template) {
      template = { pieces: [], colour: '' };
      if (Plyk.Blocks[record.type]) this.read_copy(record, template);
      this.templates.set(key, template);
    }
    return template;
  }

  private read_copy({ type, mutation, fields }: BlockRecord, template: Template) {
    Plyk.events.without(() => {
      const copy = this.workspace.new_block(type);
      try {
        if (mutation) copy.domToMutation?.(Plyk.xml.text_to_dom(mutation));
        for (const [name, value] of Object.entries(fields)) copy.get_field(name)?.load_value(value);
        template.colour = copy.get_colour();
        template.pieces = copy.inputList.flatMap(({ name, fieldRow, connection }) => [
          ...fieldRow.map((field) => this.read_field(field, type)),
          ...(connection ? [{ input_name: name }] : []),
        ]);
      } finally {
        copy.dispose();
      }
    });
  }

  private read_field(field: Field, type: string): Piece {
    if (field.field_type === 'FieldLabel') return field.get_text().trim() && ` ${field.get_text().trim()} `;
    if (field.field_type === 'FieldDropdown') {
      const value = field.get_value();
      return bracketed(type === 'broadcast_input' ? value : (this.names.get(value) ?? field.get_text()));
    }
    if (!field.name || !TYPED.includes(field.field_type)) return '';
    this.typed_fields.add(`${type} ${field.name}`);
    return { field_name: field.name };
  }
}
