import { beforeEach, expect, test } from 'vitest';
import { clear_broken_styles, mark_broken_style } from './broken_styles.ts';
import { fallback_style_image } from './default_resource_images.ts';
import {
  add_style_url,
  get_style_data_url,
  get_style_url,
  remove_style_urls,
  set_style_cdn_url,
} from './style_url_registry.ts';

beforeEach(() => remove_style_urls());

test('an image uploaded once keeps its URL for other styles and other projects', () => {
  add_style_url('cat', 'data:cat');
  expect(get_style_url('cat')?.cdn_url).toBeUndefined();
  set_style_cdn_url('cat', 'https://cdn/cat.png');
  add_style_url('dog', 'data:dog', 'https://cdn/dog.png');
  remove_style_urls();
  add_style_url('a', 'data:cat');
  add_style_url('b', 'data:dog');
  expect(get_style_url('a')?.cdn_url).toBe('https://cdn/cat.png');
  expect(get_style_url('b')?.cdn_url).toBe('https://cdn/dog.png');
});

test('images that could not be had share no URL', () => {
  add_style_url('cat', '', 'https://cdn/cat.png');
  add_style_url('dog', '');
  expect(get_style_url('cat')?.cdn_url).toBe('https://cdn/cat.png');
  expect(get_style_url('dog')?.cdn_url).toBeUndefined();
});

test('a style without a good image shows the fallback', () => {
  add_style_url('good', 'data:cat');
  add_style_url('empty', '');
  add_style_url('broken', 'data:dog');
  mark_broken_style('broken');
  expect(['good', 'empty', 'broken', 'unknown'].map(get_style_data_url)).toEqual([
    'data:cat',
    fallback_style_image,
    fallback_style_image,
    fallback_style_image,
  ]);
  clear_broken_styles();
});
