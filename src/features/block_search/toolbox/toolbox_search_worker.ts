import { answer_searches } from '../search_worker_client.ts';
import { match_blocks } from './match_blocks.ts';

answer_searches(match_blocks);
