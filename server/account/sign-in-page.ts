// The page behind the links of the sign-in screen, as the user's browser shows it.
import { page } from '../http/page.ts';
import type { Reply } from '../http/route.ts';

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
