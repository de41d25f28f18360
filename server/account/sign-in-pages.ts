// The pages of the local sign-in, as the user's browser shows them.
import { page } from '../http/page.ts';
import type { Reply } from '../http/route.ts';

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
