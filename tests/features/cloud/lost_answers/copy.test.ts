/*
 * Tries the failure of each request for timed saves and copies.
 */
import { test_each_request } from './unreliable_network.ts';

test_each_request('a work by the clock', 'a copy');
