import type { Point } from '#document/project_document.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';

/** A "touching" block, and the actor, clone or scene that asks it, at (x, y). */
export type Question = { block_id: string; entity_id: string; x: number; y: number };

/** How a question was answered last. */
type Answer = Question & {
  /** Where the asking one comes next if it goes on as before. */
  next: Point;
  frame: number;
  time: number;
  is_touching: boolean;
  /** Up to this `time` the asking one knows of all touches: of several it is told one by one, the earliest first. */
  heard_until: number;
};

/** An answer by which a script of one of the two has felt the touch, and where the other was. */
type Feeling = Answer & { met_at: Point };

/** `felt_by`: by the id of each of the two, how it has felt it last. */
type Touch = { frame: number; felt_by: Map<string, Feeling> };

/**
 * Frames for which touches and answers are kept: a question may pause as long, and of several shots that hit at once it
 * hears one after the other.
 */
const MEMORY = 8;

/** Stage units: about the longest step that sprites take in a frame. */
const STEP = 30;

const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);

const is_gone = (actor: StageActor) => actor.sprite.destroyed || !actor.is_on_show();

/**
 * Whether a touch was a wall: who has felt it has stepped back to about where it `last` was free, or goes on along it, and
 * the other still stands there. After a hit one of the two is somewhere else.
 */
function was_wall(felt: Feeling, last: Answer, now: Answer, other: StageActor): boolean {
  const is_near = (place: Point) => distance(now, place) < STEP;
  const step = distance(last, felt);
  // Steps along a wall may be long: on a grid, or when falling.
  const is_step = is_near(last) || (step > 0 && is_near(last.next)) || distance(now, felt) < 1.5 * step;
  return is_step && !is_gone(other) && distance(other.placement, felt.met_at) < STEP;
}

function forget<Key, Part>(all: Map<Key, Map<Part, { frame: number }>>, before: number) {
  for (const [key, parts] of all) {
    for (const [part, { frame }] of parts) if (frame < before) parts.delete(part);
    if (parts.size === 0) all.delete(key);
  }
}

/**
 * Who touches another and leaves at once has still been felt: a basket counts the apple that has gone back to its tree,
 * and an enemy the bullet that has deleted itself, whichever of them asks first. So a question that has found nobody
 * hears of what others have felt since.
 */
export class FeltTouches {
  /** Each touch stands under both of its actors. */
  private readonly touches = new Map<StageActor, Map<StageActor, Touch>>();
  /** By the block, and by who asks. */
  private readonly answers = new Map<string, Map<string, Answer>>();
  private frame = 0;
  /** Counts answers, as many are given in a frame. */
  private time = 0;

  begin_frame() {
    this.frame++;
    if (this.frame % MEMORY !== 0) return;
    forget(this.touches, this.frame - MEMORY);
    forget(this.answers, this.frame - MEMORY);
  }

  clear() {
    this.touches.clear();
    this.answers.clear();
  }

  private answer(question: Question, is_touching: boolean) {
    const answers = this.answers.get(question.block_id) ?? new Map<string, Answer>();
    this.answers.set(question.block_id, answers);
    const stored = answers.get(question.entity_id);
    const last = stored && stored.frame >= this.frame - MEMORY ? stored : undefined;
    const { x, y } = question;
    const next = { x: 2 * x - (last?.x ?? x), y: 2 * y - (last?.y ?? y) };
    const time = ++this.time;
    const answer = { ...question, next, frame: this.frame, time, is_touching, heard_until: time };
    answers.set(question.entity_id, answer);
    return { last, answer };
  }

  /** A question has found that two touch. */
  feel(one: StageActor, other: StageActor, question: Question) {
    const { answer } = this.answer(question, true);
    if (question.entity_id !== one.id && question.entity_id !== other.id) return;
    const touch = this.touches.get(one)?.get(other) ?? { frame: 0, felt_by: new Map() };
    touch.frame = this.frame;
    const { x, y } = (question.entity_id === one.id ? other : one).placement;
    touch.felt_by.set(question.entity_id, { ...answer, met_at: { x, y } });
    this.touches.set(one, (this.touches.get(one) ?? new Map<StageActor, Touch>()).set(other, touch));
    this.touches.set(other, (this.touches.get(other) ?? new Map<StageActor, Touch>()).set(one, touch));
  }

  /** Whether a question that finds some actors apart from those it means has missed a touch. */
  has_missed(asking: StageActor[], is_meant: (other: StageActor) => boolean, question: Question) {
    const { last, answer } = this.answer(question, false);
    if (!last || last.is_touching) return false;
    const has_moved = distance(answer, last) > 0;
    let missed = Number.POSITIVE_INFINITY;
    for (const one of asking) {
      for (const [other, { felt_by }] of this.touches.get(one) ?? []) {
        if (!is_meant(other)) continue;
        // Where a third one asks, either may stand for its own.
        const [own, met] = question.entity_id === one.id ? [one, other] : [other, one];
        // Who was hit and has moved on hears no more of the hits that it had still to be told of.
        const since = has_moved && own.id === question.entity_id ? last.time : last.heard_until;
        const felt = felt_by.get(question.entity_id);
        if (felt && felt.time > since && !is_gone(own) && was_wall(felt, last, answer, met)) return false;
        // It is one touch, though both have felt it.
        const time = Math.max(...Array.from(felt_by.values(), (feeling) => feeling.time));
        if (time > since) missed = Math.min(missed, time);
      }
    }
    if (missed === Number.POSITIVE_INFINITY) return false;
    answer.heard_until = missed;
    return true;
  }

  /**
   * Whether a script was told of a missed touch in this frame, by the question that has ended its waiting. "If touching"
   * after "repeat until touching" means that touch, unless the sprite has moved since.
   */
  has_ended_wait(awaited_id: string, question: Question): boolean {
    const awaited = this.answers.get(awaited_id)?.get(question.entity_id);
    if (awaited?.frame !== this.frame || distance(awaited, question) > 0) return false;
    return awaited.heard_until < awaited.time;
  }
}
