import type { FloatLayer } from '../document/float_layer.ts';
import { createPointTextGroup, removeItem } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { DEFAULT_FONT_FAMILY, fontStack } from '../fonts/painter_fonts.ts';
import { paper } from '../geometry/paper_scope.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { setPaperSelectedPointText } from '../store/paper_slice.ts';
import type { Finish, Gesture, Press, Tool } from './tool.ts';

const FONT_SIZE = 40;
const LEADING = 48;

const editedText = () => getState().paper.selectedPointText;

/**
 * The canvas draws the text. A transparent text area lies exactly over it and brings the caret, the selection and the
 * system's input methods.
 */
export class TypeTool implements Tool {
  readonly element = Object.assign(document.createElement('textarea'), {
    className: 'painter-text-field',
    spellcheck: false,
    wrap: 'off',
    hidden: true,
  });

  constructor(finish: Finish) {
    const { element } = this;
    element.addEventListener('input', () => {
      editedText()?.set({ content: element.value });
      project.touchMainLayer();
    });
    element.addEventListener('dblclick', () => element.select());
    element.addEventListener('keydown', ({ key }) => key === 'Escape' && element.blur());
    element.addEventListener('blur', () => {
      const group = editedText()?.parent;
      if (group) finish([group]);
    });
  }

  turnOff() {
    this.commit();
  }

  createPointText(center: paper.Point, content: string) {
    const text = new paper.PointText({
      content,
      fillColor: getState().palette.currentFillColor,
      fontFamily: fontStack({ name: DEFAULT_FONT_FAMILY }),
      fontSize: FONT_SIZE,
      leading: LEADING,
    });
    text.position = center;
    project.mainLayer.root.addChild(createPointTextGroup(text));
    if (content) project.updateMainLayer();
    return text;
  }

  edit(text: paper.PointText) {
    this.commit();
    dispatch(setPaperSelectedPointText(text));
    Object.assign(this.element, { value: text.content, hidden: false });
    this.placeElement(text);
    this.element.focus({ preventScroll: true });
  }

  /** A text without letters goes. */
  private commit() {
    const text = editedText();
    if (!text) return;
    dispatch(setPaperSelectedPointText(undefined));
    this.element.blur();
    this.element.hidden = true;
    if (!text.content.trim()) removeItem(text.parent);
    project.updateMainLayer();
  }

  press({ point, isRightButton }: Press): Gesture | undefined {
    if (isRightButton) return undefined;
    return {
      end: () => {
        const hit = project.leafAt(point);
        if (hit instanceof paper.PointText) this.edit(hit);
        else if (editedText()) this.element.blur();
        else this.edit(this.createPointText(point, ''));
      },
    };
  }

  hover() {
    return 'text';
  }

  drawFloatLayer(layer: FloatLayer) {
    const text = editedText();
    if (!text) return;
    const frame = new paper.Path.Rectangle(this.placeElement(text).expand(8, 4));
    frame.transform(text.matrix);
    layer.outline(frame.pathData, 2);
  }

  /** Gives the area of the lines, in the text's own coordinates. */
  private placeElement(text: paper.PointText) {
    // An empty text has no bounds, but its caret needs a line.
    const measured = text.content ? text : text.clone().set({ content: ' ' });
    const bounds = measured.internalBounds;
    const { values } = project.view.matrix.appended(text.matrix).translate(bounds.point);
    Object.assign(this.element.style, {
      transform: `matrix(${values})`,
      font: `${text.fontStyle} ${text.fontWeight} ${text.fontSize}px / ${text.leading}px ${text.fontFamily}`,
      // Room for the next letter, or the field would scroll before it has grown.
      width: `${bounds.width + Number(text.fontSize)}px`,
      height: `${bounds.height}px`,
    });
    this.element.scrollTo(0, 0);
    return bounds;
  }
}
