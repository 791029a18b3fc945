import { expect, test } from 'vitest';
import { read_url } from './url_params.ts';

test.each([
  ['#12345?publish=true', '?code=a&pid=b', { location_work_id: '12345', publish: 'true', code: 'a', pid: 'b' }],
  ['#1?code=a', '?code=b', { location_work_id: '1', code: 'b' }],
  ['', '?tpx_url=https://a.example/?x=1%20', { location_work_id: '', tpx_url: 'https://a.example/?x=1%20' }],
])('the URL %s%s', (hash, search, params) => {
  expect(read_url({ hash, search })).toEqual(params);
});
