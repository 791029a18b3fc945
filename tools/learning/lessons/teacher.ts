/** What a lesson does in the filmed editor. Blocks go by their types, so one lesson serves every language. */
import { GRIP, measure_block, parent_of, type Snap, snapped_corner } from '../../block_places.ts';
import type { Box, Film, Point } from '../../film/film.ts';

type Words = { en: string; zh: string };
/** Where a block is dropped: by itself, or snapped to the block of that type. */
type Place = Point | Snap;

const STAGE = '#theater-panel canvas';
const BESIDE_FLYOUT = { x: 980, y: 330 };

const plus = (a: Point, b: Point) => ({ x: a.x + b.x, y: a.y + b.y });

export class Teacher {
  private readonly film: Film;
  private readonly language: keyof Words;
  /** The second at which the program was last started. */
  started_at = 0;

  constructor(film: Film, language: keyof Words) {
    this.film = film;
    this.language = language;
  }

  private async block(type: string, is_offered = false) {
    const block = await this.film.page.evaluate(measure_block, [type, is_offered] as const);
    if (!block) throw new Error(`There is no block ${type}.`);
    return block;
  }

  /** Shows a caption, and leaves time to read it. */
  async say(words: Words, seconds = 3.5) {
    await this.film.caption(words[this.language]);
    await this.film.hold(seconds);
  }

  async point_at(selector: string) {
    await this.film.glide(await this.film.middle_of(selector));
  }

  private async corner_at(place: Place): Promise<Point> {
    return 'x' in place ? place : snapped_corner(place, await this.block(parent_of(place)));
  }

  private async scroll_to(type: string) {
    const film = this.film;
    const lowest = (film.page.viewportSize()?.height ?? 0) - 80;
    const { x, y } = await this.block(type, true);
    if (y > lowest) await film.glide({ x: x + GRIP.x, y: lowest - 100 });
    for (let turns = 0; (await this.block(type, true)).y > lowest; turns++) {
      if (turns > 60) throw new Error(`The flyout does not scroll to ${type}.`);
      await film.page.mouse.wheel(0, 40);
      await film.wait(0.05);
    }
  }

  /** Opens a category and drags one of its blocks into the scripts. */
  async add(category: string, type: string, place: Place) {
    const film = this.film;
    await film.press(`.blocklyTreeRow[name=${category}]`);
    await film.hold(0.6);
    await this.scroll_to(type);
    await film.glide(plus(await this.block(type, true), GRIP));
    await film.page.mouse.down();
    // The flyout makes way once the block has left it.
    await film.glide(BESIDE_FLYOUT);
    await film.glide(plus(await this.corner_at(place), GRIP));
    await film.hold(0.3);
    await film.page.mouse.up();
    await film.wait(0.2);
    const wanted = 'x' in place ? undefined : parent_of(place);
    if ((await this.block(type)).parent !== wanted) throw new Error(`${type} has not snapped to ${wanted}.`);
    await film.hold(0.8);
  }

  /** Replaces the number in a block. */
  async type_in(type: string, value: number) {
    const film = this.film;
    const { id } = await this.block(type);
    await film.press(film.page.locator(`[data-id="${id}"] > .blocklyBlock > g > .blocklySlotText`).first());
    await film.page.keyboard.press('ControlOrMeta+A');
    for (const digit of String(value)) {
      await film.page.keyboard.press(digit);
      await film.hold(0.3);
    }
    await film.page.keyboard.press('Enter');
    await film.wait(0.2);
    await film.hold(0.6);
  }

  async start() {
    await this.film.press(this.film.page.getByRole('button', { name: /^(Start|开始)$/ }));
    this.started_at = this.film.seconds;
  }

  watch(seconds: number) {
    return this.film.wait(seconds);
  }

  stage = async () => (await this.film.page.locator(STAGE).boundingBox()) as Box;

  /** Parts of the stage's width and height, from its top left corner. */
  private async on_stage(across: number, down: number) {
    const { x, y, width, height } = await this.stage();
    return { x: x + across * width, y: y + down * height };
  }

  async click_stage(across: number, down: number) {
    await this.film.drag(await this.on_stage(across, down));
  }

  async steer(across: number, down: number, seconds: number) {
    await this.film.glide(await this.on_stage(across, down), seconds);
  }
}
