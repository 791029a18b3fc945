import { test } from 'vitest';
import './block_edits.ts';

test('x', () => {});
