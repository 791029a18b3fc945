import { accepts } from 'hono/accepts';
import { html } from 'hono/html';
import type { Service } from './service.ts';

export const OUTSIDE_PATH = '/outside';

const simplified = {
  published_title: '作品发布成功！',
  published_text: '在“我的作品”里，它已标记为已发布。社区是单独的网站，塔芙隆没有连接它。',
  title: '这个网站不在塔芙隆里',
  text: '塔芙图鉴、意见反馈、账号设置、各项协议、社区、手机播放器和下载页面都是单独的网站，塔芙隆没有连接它们。',
  back: '你可以关闭这个页面，继续创作。',
};
const traditional = {
  published_title: '作品發佈成功！',
  published_text: '在“我的作品”裡，它已標記為已發佈。社區是單獨的網站，塔芙隆沒有連接它。',
  title: '這個網站不在塔芙隆裡',
  text: '塔芙圖鑑、意見反饋、賬號設置、各項協議、社區、手機播放器和下載頁面都是單獨的網站，塔芙隆沒有連接它們。',
  back: '你可以關閉這個頁面，繼續創作。',
};
const english = {
  published_title: 'Your project is published!',
  published_text:
    'It is marked as published under “My Project”. The community is a separate web site. Tavlon is not connected to it.',
  title: 'This site is not part of Tavlon',
  text: 'The wiki, the feedback form, the account details, the agreements, the community, the phone player and the downloads are separate web sites. Tavlon is not connected to them.',
  back: 'You can close this page and go on with your project.',
};
const french = {
  published_title: 'Votre projet est publié !',
  published_text:
    'Il est marqué comme publié parmi vos projets. La communauté est un site à part, auquel Tavlon n’est pas relié ici.',
  title: 'Ce site ne fait pas partie de Tavlon',
  text: 'Le wiki, le formulaire d’avis, les détails du compte, les conditions d’utilisation et de confidentialité, la communauté, le lecteur pour téléphone et les téléchargements sont des sites à part. Tavlon n’y est pas relié ici.',
  back: 'Vous pouvez fermer cette page et reprendre votre projet.',
};
const texts: Record<string, typeof english> = {
  en: english,
  'en-US': english,
  'en-GB': english,
  fr: french,
  'fr-FR': french,
  zh: simplified,
  'zh-CN': simplified,
  'zh-Hant': traditional,
  'zh-TW': traditional,
  'zh-HK': traditional,
};

function page(language: string, is_published: boolean) {
  const own = texts[language] ?? english;
  const [title, text, mascot] = is_published
    ? [own.published_title, own.published_text, '/offline/offline_material/sprites/velmora_feelings_2.svg']
    : [own.title, own.text, '/asset/loading/sorry.svg'];
  return html`<!doctype html>
    <html lang="${language}">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      <link rel="icon" href="/favicon_tv4.png" />
      <style>
        body { display: grid; place-content: center; justify-items: center; min-height: 90vh; background: #f8f8f8;
          color: #59514c; font: 16px / 1.6 system-ui, sans-serif; text-align: center }
        h1 { margin: 24px 0 12px; font-size: 24px }
        p { max-width: 30em; margin: 4px 16px }
      </style>
      <img src="${mascot}" height="164" alt="" />
      <h1>${title}</h1>
      <p>${text}</p>
      <p>${own.back}</p>
    </html>`;
}

/** One plain page for every link to a web site that is outside this program. */
export const outside_sites: Service = ({ app }) => {
  // Single help articles and the agreements are linked from the root of their site.
  app.on('GET', [`${OUTSIDE_PATH}/*`, '/tavlon/knowledge/*', '/926/protocols/*'], (c) => {
    const preferred = accepts(c, { header: 'Accept-Language', supports: Object.keys(texts), default: 'en' });
    const { lang = '', published } = c.req.query();
    return c.html(page(Object.hasOwn(texts, lang) ? lang : preferred, published === 'true'));
  });
};
