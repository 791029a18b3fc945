import { answer_searches } from '../search_worker_client.ts';

// Hits travel as their places in the list.
answer_searches((texts: string[], keyword) => texts.flatMap((text, index) => (text.includes(keyword) ? index : [])));
