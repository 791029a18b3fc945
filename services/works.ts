import { readFile } from 'node:fs/promises';
import { basename } from 'node:path';
import type { Reply, Route } from './server.ts';

/** Works that everybody may open, by id; the sample and the share code of the same name lead to the same document. */
const shared_works: Record<string, { name: string; file: string } | undefined> = {
  1001: { name: 'Jumping Velmora', file: 'jumping_velmora.tpx4' },
};

const not_found: Reply = { status: 422, body: { error_code: '40204002' } };
const document_url = (url: string, file: string) => `${url}/documents/${file}`;

function load_work(url: string, id = ''): Reply {
  const work = shared_works[id];
  if (!work) return not_found;
  const { name, file } = work;
  const source_urls = [document_url(url, file)];
  return {
    body: {
      name,
      source_urls,
      ide_type: 'TAVLON',
      preview: '',
      updated_time: 0,
      published_status: 0,
      work_source_label: 1,
      role: 1,
      is_coll_work: false,
    },
  };
}

function find_document(url: string, id: string, languages?: string[]): Reply {
  const work = shared_works[id];
  if (!work) return not_found;
  const address = document_url(url, work.file);
  const by_language = languages && JSON.stringify(Object.fromEntries(languages.map((code) => [code, address])));
  return { body: { tpx_url: by_language ?? address } };
}

export const works = (): Route[] => [
  { method: 'GET', path: '/tavlon/work/ide/load/:id', answer: ({ url, params }) => load_work(url, params.id) },
  {
    method: 'POST',
    path: '/tavlon/work/tpx/decode',
    answer: ({ url, text }) => find_document(url, JSON.parse(text).code),
  },
  {
    method: 'GET',
    path: '/tavlon/sample/:id',
    answer: ({ url, params }) => find_document(url, params.id ?? '', ['zh', 'tw', 'en', 'fr']),
  },
  {
    method: 'GET',
    path: '/documents/:file',
    answer: async ({ params }) => {
      const file = new URL(`./fixtures/${basename(params.file ?? '')}`, import.meta.url);
      return { headers: { 'content-type': 'application/json' }, body: await readFile(file) };
    },
  },
];
