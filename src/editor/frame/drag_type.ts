/** What a dropped file becomes, as the place under the pointer says in "data-drag-type". */
export const DragType = { None: 0, File: 1, Actor: 2, Background: 3, Style: 4 } as const;
export type DragType = (typeof DragType)[keyof typeof DragType];
