/** Scripts as they are written. Whatever a block's source leaves out stays as in the toolbox. */

/** Something of the work, by its name. Sounds are the library's, by their files' names. */
export type Named = {
  kind: 'actor' | 'scene' | 'style' | 'variable' | 'sound' | 'piece' | 'model' | 'message' | 'text';
  name: string;
};

/** What a field or an input holds. A plain string is a menu's value or a colour, and is never translated. */
export type Part = number | string | Named | BlockSource | BlockSource[];

export type BlockSource = {
  type: string;
  /** By the names of the block's fields and inputs. */
  parts: Record<string, Part>;
  /** XML. */
  mutation?: string;
  id?: string;
};

export type Script = {
  /** A note above the script. */
  comment?: string;
  blocks: BlockSource[];
  /** Where it lies; without, below the script before it. */
  at?: [x: number, y: number];
};

export const block = (type: string, parts: Record<string, Part> = {}, mutation?: string): BlockSource => ({
  type,
  parts,
  ...(mutation && { mutation }),
});

export const with_id = (id: string, source: BlockSource): BlockSource => ({ ...source, id });

export const script = (comment: string, ...blocks: BlockSource[]): Script => ({ comment, blocks });

/** Blocks that lie by themselves, waiting to be snapped in. */
export const loose = (at: [x: number, y: number], ...blocks: BlockSource[]): Script => ({ at, blocks });

export const named = (kind: Named['kind'], name: string): Named => ({ kind, name });
