import { test_each_request } from './unreliable_network.ts';

test_each_request('a new work', 'a known work');
