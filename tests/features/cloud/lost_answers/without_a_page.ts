import { vi } from 'vitest';
import { image } from '#document/testing/page_images.ts';

// Imported before all that uses them.
vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#document/builders/generate_preview.ts', () => ({ generate_preview: async () => image('cover') }));
vi.mock('#app/utils/sleep.ts', () => ({ sleep: async () => {} }));
