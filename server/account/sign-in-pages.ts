// The pages of the local sign-in, as the user's browser shows them. They load nothing and run no script.
import type { Reply } from '../http/route.ts';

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

function page(status: number, { title, english, arabic, action = '' }: Page): Reply {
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

/** The form has no action, so it posts to the page's own address with its device and challenge. */
export function approvalPage(): Reply {
  return page(200, {
    title: 'Sign in on this computer',
    english:
      'This is a local account. It is kept on this computer, needs no password, and is not linked to Google or any other service.',
    arabic:
      'هذا حساب محلي. يُحفظ على هذا الكمبيوتر، ولا يحتاج إلى كلمة مرور، ولا يرتبط بـ Google أو بأي خدمة أخرى.',
    action:
      '<form method="post"><button class="action" autofocus>Continue · <span lang="ar">متابعة</span></button></form>',
  });
}

export function approvedPage(code: string): Reply {
  return page(200, {
    title: 'You are signed in',
    english: 'Dorvane will come to the front in a moment. You can close this tab.',
    arabic: 'تم تسجيل دخولك. سيظهر Dorvane بعد لحظة، ويمكنك إغلاق هذه الصفحة.',
    action: `<a class="action" href="dorvane://auth?code=${encodeURIComponent(code)}">Open Dorvane</a>`,
  });
}

export function refusedPage(): Reply {
  return page(403, {
    title: 'This link will not work',
    english: 'It was not made by Dorvane on this computer. Go back to Dorvane and sign in from there.',
    arabic: 'لم يُنشئ Dorvane هذا الرابط على هذا الكمبيوتر. ارجع إلى Dorvane وسجّل الدخول من هناك.',
  });
}

/** The sign-in screen links to the terms and the privacy policy. Those belong to a hosted service, and there is none. */
export function localAccountPage(): Reply {
  return page(200, {
    title: 'About this local account',
    english:
      'No hosted Dorvane service stands behind this account, so no terms or privacy policy of one apply. The account is kept on this computer. Speech and text go to the providers that you set up, under their own terms.',
    arabic:
      'لا تقف خلف هذا الحساب خدمة Dorvane مستضافة، فلا تسري عليه شروطها ولا سياسة خصوصيتها. يُحفظ الحساب على هذا الكمبيوتر، ويُرسَل الكلام والنص إلى المزوّدين الذين تضبطهم، وفق شروطهم.',
  });
}
