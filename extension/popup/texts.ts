// What the popup says: a line for each state of the link, and its labels.
import type { LinkState } from '../worker/link-state.ts';

export const TEXTS: Record<LinkState | 'connect' | 'useCode' | 'code' | 'pair', { en: string; ar: string }> =
  {
    unpaired: { en: 'Not connected.', ar: 'غير متصل.' },
    connecting: { en: 'Connecting…', ar: 'جارٍ الاتصال…' },
    asking: { en: 'Answer the question in Dorvane.', ar: 'أجب عن السؤال في Dorvane.' },
    connected: {
      en: 'Connected. Dorvane can use this browser.',
      ar: 'متصل. يستطيع Dorvane استخدام هذا المتصفح.',
    },
    away: {
      en: 'Dorvane does not answer. Is it running on this computer?',
      ar: 'لا يجيب Dorvane. هل هو قيد التشغيل على هذا الكمبيوتر؟',
    },
    unproved: {
      en: 'What answers here does not know this browser. If it is your Dorvane, press Connect.',
      ar: 'ما يجيب هنا لا يعرف هذا المتصفح. إن كان Dorvane الخاص بك، فاضغط «الاتصال».',
    },
    'wrong-code': {
      en: 'Dorvane did not accept that code. Copy it again.',
      ar: 'لم يقبل Dorvane هذا الرمز. انسخه مرة أخرى.',
    },
    'install-from-store': {
      en: 'This copy no longer connects. Install Dorvane from the Chrome Web Store.',
      ar: 'لم تعد هذه النسخة تتصل. ثبّت Dorvane من Chrome Web Store.',
    },
    'unknown-extension': {
      en: 'Dorvane does not know this copy of the helper. Use a pairing code.',
      ar: 'لا يعرف Dorvane هذه النسخة من المساعد. استخدم رمز الاقتران.',
    },
    'signed-out': { en: 'Sign in to Dorvane first.', ar: 'سجّل الدخول إلى Dorvane أولًا.' },
    busy: {
      en: 'Dorvane is already asking about a browser. Answer that first.',
      ar: 'يسأل Dorvane الآن عن متصفح. أجب عن ذلك أولًا.',
    },
    declined: {
      en: 'The connection was declined in Dorvane. To connect after all, press Connect on its Integrations page or in its welcome.',
      ar: 'رُفض الاتصال في Dorvane. إن أردته بعد ذلك، فاضغط «ربط» فيه، في صفحة التكاملات أو في الترحيب.',
    },
    unasked: {
      en: 'Press Connect in Dorvane first, on its Integrations page or in its welcome. Then press it here.',
      ar: 'اضغط «ربط» في Dorvane أولًا، في صفحة التكاملات أو في الترحيب، ثم اضغط الزر هنا.',
    },
    connect: { en: 'Connect to Dorvane', ar: 'الاتصال بـ Dorvane' },
    useCode: { en: 'Use a pairing code instead', ar: 'استخدم رمز اقتران بدلًا من ذلك' },
    code: { en: 'Pairing code', ar: 'رمز الاقتران' },
    pair: { en: 'Pair', ar: 'اقتران' },
  };
