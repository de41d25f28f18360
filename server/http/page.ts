// A page for the user's browser, in both languages. It loads nothing and runs no script.
import type { Reply } from './route.ts';

const STYLE = `
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #EEF0EA; color: #1D2023;
    font: 16px/1.55 Inter, "Segoe UI", system-ui, sans-serif }
  main { box-sizing: border-box; width: min(460px, 92vw); padding: 40px; border-radius: 20px; background: #FAFBF8;
    box-shadow: 0 12px 40px #1D202314 }
  header { display: flex; align-items: center; gap: 8px; font-weight: 700 }
  header::before { content: ""; width: 12px; height: 12px; border-radius: 50%; background: #45D7A2 }
  h1 { margin: 20px 0 8px; font-size: 28px; line-height: 1.2; letter-spacing: -0.02em }
  p { margin: 0 0 16px; color: #4A5056 }
  p[lang] { padding-top: 16px; border-top: 1px solid #1D202314 }
  .action { display: block; box-sizing: border-box; width: 100%; margin-top: 24px; padding: 13px; border: 0;
    border-radius: 12px; background: #1D2023; color: #FAFBF8; font: inherit; font-weight: 600; text-align: center;
    text-decoration: none; cursor: pointer }
  .action:hover { background: #2A2E32 }
  .action:focus-visible { outline: 3px solid #45D7A2; outline-offset: 2px }`;

const HEADERS = {
  'content-type': 'text/html; charset=utf-8',
  'content-security-policy':
    "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'",
  'referrer-policy': 'same-origin',
};

interface Page {
  title: string;
  english: string;
  arabic: string;
  action?: string;
}

export function page(status: number, { title, english, arabic, action = '' }: Page): Reply {
  const body = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title} · Dorvane</title>
<style>${STYLE}</style>
<main>
  <header>Dorvane</header>
  <h1>${title}</h1>
  <p>${english}</p>
  <p lang="ar" dir="rtl">${arabic}</p>
  ${action}
</main>
</html>`;
  return { status, headers: HEADERS, body };
}
