// @vitest-environment page
import { expect, test } from 'vitest';
import { type ClientConfig, load_client_config } from '#app/config/client_config.ts';
import { is_trusted_origin } from './trusted_origin.ts';

test.each([
  ['http://school.example:8080', true],
  ['http://school.example', false],
  ['https://tavlon.example', true],
  ['https://a.b.tavlon.example', true],
  ['http://a.tavlon.example', false],
  ['https://tavlon.example.other.example', false],
  ['https://nottavlon.example', false],
  ['null', false],
])('a page of %s may steer the editor: %s', async (origin, trusted) => {
  await load_client_config({
    iframe_white_list: ['http://school.example:8080'],
    domain: 'tavlon.example',
  } as ClientConfig);
  expect(is_trusted_origin(origin)).toBe(trusted);
});
