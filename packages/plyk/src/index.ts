export type * from './block_data.ts';
