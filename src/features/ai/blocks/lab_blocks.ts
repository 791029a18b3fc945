/** The four blocks of a model of the AI lab. Each is built from the names in its mutation. */
import { escape_xml } from '#app/utils/texts.ts';
import { number_shadow } from '#blocks/definitions/building/arguments.ts';
import { is_english } from '#blocks/definitions/building/block_language.ts';
import { blocks_of, reporter, statement, type TableBlock } from '#blocks/definitions/building/block_table.ts';
import { type InputPart, label, socket } from '#blocks/definitions/building/changing_inputs.ts';
import { type Block, FieldDropdown, FieldLabelSerializable, Plyk } from '#plyk';

/** Features and classes are joined by commas. */
export type ModelNames = { id_: string; model_name: string; feature_name: string; class_name: string };

/** Block type -> the attributes of its mutation. */
const attributes = {
  ai_lab_predict_classification: ['feature_name', 'model_name', 'id_'],
  ai_lab_predict_confidence: ['feature_name', 'model_name', 'id_'],
  ai_lab_classify: ['class_name', 'model_name', 'id_'],
  ai_lab_add_data: ['class_name', 'model_name', 'feature_name', 'id_'],
} satisfies Record<string, (keyof ModelNames)[]>;

/**
 * Derived from the keys of the attribute table, so a new entry there extends both this type and
 * the list below. The table uses satisfies instead of a type annotation, which keeps its keys
 * literal.
 */
export type LabBlockType = keyof typeof attributes;
export const LAB_BLOCK_TYPES = Object.keys(attributes) as LabBlockType[];

/**
 * Writes only the attributes listed for the type, in their listed order. For ai_lab_classify with
 * classes "cat,dog" the element starts with class_name="cat,dog" and has no feature_name.
 */
export const mutation_xml = (type: LabBlockType, names: ModelNames) =>
  `<mutation${attributes[type].map((name) => ` ${name}="${escape_xml(names[name])}"`).join('')}/>`;

/**
 * Attributes that a type does not write come back as empty strings, so the result always has all
 * four names.
 */
export function read_mutation(element: Element): ModelNames {
  const read = (name: keyof ModelNames) => element.getAttribute(name) ?? '';
  return {
    id_: read('id_'),
    model_name: read('model_name'),
    feature_name: read('feature_name'),
    class_name: read('class_name'),
  };
}

/**
 * Holds each block's names outside the block. Being weak, the map does not keep a discarded block
 * alive.
 */
const names_of = new WeakMap<Block, ModelNames>();

const row = (name: string, fill: (input: ReturnType<InputPart['append']>) => typeof input): InputPart => ({
  name,
  lasting: false,
  append: (block) => fill(block.append_dummy_input(name)),
});

const model = ({ model_name: text }: ModelNames) =>
  row('MODEL', (input) => input.append_field(new FieldLabelSerializable({ text }), 'MODEL').append_field(':'));

/**
 * Each feature yields a row with its name and then a number socket, paired by index: "size,age"
 * gives NAME0, LAYER0, NAME1, LAYER1. The order of the names therefore decides which socket
 * belongs to which feature.
 */
const features = ({ feature_name }: ModelNames) =>
  feature_name
    .split(',')
    .flatMap((name, index) => [
      row(`NAME${index}`, (input) => input.append_field(name)),
      socket(`LAYER${index}`, 'Number', number_shadow(0)),
    ]);

/**
 * Each class name serves as both the text shown and the value stored, so "cat,dog" offers cat and
 * dog, with cat first.
 */
function classes({ class_name }: ModelNames) {
  const menu_generator = class_name.split(',').map((name): [string, string] => [name, name]);
  return row('CLASS', (input) => input.append_field(new FieldDropdown({ menu_generator }), 'CLASS'));
}

/**
 * Word order depends on the language: English puts what is predicted before the features, other
 * languages put it after them. The check runs each time the parts are built, not once when the
 * module loads.
 */
const prediction = (what: string) => (names: ModelNames) => [
  label('PREDICT'),
  ...(is_english() ? [label(what), ...features(names)] : [...features(names), label(what)]),
];

/**
 * Ties one block type to its names. Reading a mutation stores the names, the layout builds the
 * parts from them, and saving writes them back as the same attributes.
 */
function lab_block(type: LabBlockType, block: TableBlock, parts: (names: ModelNames) => InputPart[]) {
  const definition: TableBlock = {
    ...block,
    // A block that has not read its mutation yet has no names, and so gets no parts at all.
    layout(built) {
      const names = names_of.get(built);
      return names ? [model(names), ...parts(names)] : [];
    },
    members: {
      // Needs `this` to be the block, hence a method and not an arrow function. Without stored
      // names it gives null instead of an empty mutation.
      mutationToDom(this: Block) {
        const names = names_of.get(this);
        return names ? Plyk.xml.text_to_dom(mutation_xml(type, names)) : null;
      },
      // The names must be stored before the shape is updated, because the layout looks them up; in
      // the reverse order it would build from the old names or from none.
      domToMutation(this: Block, element: Element) {
        names_of.set(this, read_mutation(element));
        this.updateShape_?.();
      },
    },
  };
  // An object with a single key, so that the table below can spread the results together.
  return { [type]: definition };
}

export const lab_blocks = blocks_of('AI_HUE', {
  ...lab_block('ai_lab_predict_classification', reporter(['String', 'Number'], ''), prediction('CLASSIFICATION')),
  ...lab_block('ai_lab_predict_confidence', reporter('Number', ''), prediction('CONFIDENCE')),
  ...lab_block('ai_lab_classify', reporter(['String', 'Number'], ''), (names) => [classes(names)]),
  ...lab_block('ai_lab_add_data', statement(''), (names) => [
    label('TRAINING_DATA'),
    ...features(names),
    label('TO'),
    classes(names),
  ]),
});
