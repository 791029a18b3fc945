import type { Container } from 'pixi.js';

const marks = new Set<Container>();

/** For what helps only with editing, such as frames and handles, and what the camera sees: no image of the stage shows it. */
export function keep_out_of_images<Mark extends Container>(mark: Mark): Mark {
  marks.add(mark);
  mark.once('destroyed', () => marks.delete(mark));
  return mark;
}

export function without_editing_marks<Result>(draw: () => Result): Result {
  const hidden = [...marks].filter(({ renderable }) => renderable);
  for (const mark of hidden) mark.renderable = false;
  try {
    return draw();
  } finally {
    for (const mark of hidden) mark.renderable = true;
  }
}
