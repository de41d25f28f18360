// What the user's browser shows after Google's consent page.
import { page } from '../../http/page.ts';
import type { Reply } from '../../http/route.ts';

export function connectedPage(): Reply {
  return page(200, {
    title: 'Google is connected',
    english: 'Go back to Dorvane. You can close this tab.',
    arabic: 'تم ربط Google. عُد إلى Dorvane، ويمكنك إغلاق هذه الصفحة.',
  });
}

export function nothingGrantedPage(): Reply {
  return page(200, {
    title: 'Nothing was connected',
    english:
      'Google was not allowed to share any product in full. To try again, press Connect in Dorvane and leave the boxes ticked.',
    arabic:
      'لم يُسمح لـ Google بمشاركة أي منتج كاملًا. للمحاولة مرة أخرى، اضغط ربط في Dorvane واترك المربعات محددة.',
  });
}

export function oldLinkPage(): Reply {
  return page(400, {
    title: 'This link will not work',
    english: 'It is too old, or was used before. Go back to Dorvane and press Connect again.',
    arabic: 'انتهت صلاحية هذا الرابط، أو استُخدم من قبل. عُد إلى Dorvane واضغط ربط مرة أخرى.',
  });
}

export function tooManyPage(): Reply {
  return page(409, {
    title: 'This account was not connected',
    english: 'Nine Google accounts are connected already. Disconnect one in Dorvane first.',
    arabic: 'هناك تسعة حسابات Google مرتبطة بالفعل. افصل أحدها في Dorvane أولًا.',
  });
}

export function notConnectedPage(): Reply {
  return page(502, {
    title: 'Google was not connected',
    english:
      'Google could not be reached, or refused the client that is set in server.env. Go back to Dorvane and press Connect again.',
    arabic: 'تعذّر الوصول إلى Google، أو رفضت العميل المحدد في server.env. عُد إلى Dorvane واضغط ربط مرة أخرى.',
  });
}
