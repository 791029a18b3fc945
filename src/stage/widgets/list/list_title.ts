import { Container, Sprite } from 'pixi.js';
import { EllipsisText } from '../ellipsis_text.ts';
import { show_icon } from '../stage_icons.ts';
import { widget_text } from '../widget_text.ts';

const FONT = { fontFamily: ['PingFangSC-Medium', 'PingFang SC'], fontSize: 20, fontWeight: '500' } as const;
const ICON_SPACE = 25;

/** The header of a list: an icon, the owner's name, the list's name. */
export class ListTitle {
  private readonly icon = new Sprite({ position: { x: -2, y: 5 }, visible: false });
  private readonly prefix = new EllipsisText(widget_text('', { ...FONT, fill: '#523939' }), 0);
  private readonly title = new EllipsisText(widget_text('', { ...FONT, fill: '#fff' }), 0);
  readonly container = new Container({ children: [this.icon, this.prefix.text, this.title.text], eventMode: 'none' });
  private max_width: number;

  constructor(max_width: number) {
    this.max_width = max_width;
  }

  set_title(text: string) {
    this.title.set_text(text);
    this.layout();
  }

  set_prefix(text: string) {
    this.prefix.set_text(text);
    this.layout();
  }

  set_icon(name: string, render: () => void) {
    this.icon.visible = true;
    void show_icon(this.icon, name, 20, render);
    this.layout();
  }

  set_max_width(max_width: number) {
    this.max_width = max_width;
    this.layout();
  }

  get_width() {
    const { text } = this.title;
    return text.visible ? text.x + text.width : this.prefix.text.x + this.prefix.text.width;
  }

  /** A prefix that does not fit leaves no room for the title. */
  private layout() {
    const start = this.icon.visible ? ICON_SPACE : 0;
    const width = this.max_width - start;
    this.prefix.set_max_width(width);
    this.prefix.text.x = start;
    const prefix_width = this.prefix.get_full_text() ? this.prefix.text.width : 0;
    this.title.text.visible = !this.prefix.is_cut();
    this.title.text.x = start + prefix_width;
    this.title.set_max_width(width - prefix_width);
  }
}
