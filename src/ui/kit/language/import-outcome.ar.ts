// What came of asking the user's other assistants what they know, in Arabic. The main process writes these sentences.
import type { ArabicRows } from './phrase.ts';

export default {
  'Stopped. Nothing was imported.': 'توقف الاستيراد، ولم يُستورد شيء.',
  'Incognito is on, so nothing is remembered.': 'الوضع الخفي مفعّل، فلا يُتذكر شيء.',
  'The import could not start.': 'تعذّر بدء الاستيراد.',
  '{label} was skipped: the Dorvane browser extension is not connected.':
    'تُخطّي {label}، لأن إضافة Dorvane للمتصفح غير متصلة.',
  '{label} was not asked: the import was stopped.': 'لم يُسأل {label}، لأن الاستيراد أُوقف.',
  '{label}: stopped.': '{label}: توقّف.',
  '{label} is not signed in, so nothing was imported from it. Sign in there and run the import again.':
    'لم تسجّل الدخول إلى {label}، فلم يُستورد منه شيء. سجّل الدخول هناك وأعد الاستيراد.',
  "{label}'s answer was not saved: {why}": 'لم يُحفظ رد {label}: {why}',
  '{label} answered, but the file could not be written: {why}': 'ردّ {label}، لكن تعذّرت كتابة الملف: {why}',
  '{label} answered without any facts to keep — it may not have anything saved about you.':
    'ردّ {label} دون أي معلومات تُحفظ. ربما لا يحتفظ بشيء عنك.',
  "{label}'s answer was saved, but nothing in it could be kept.":
    'حُفظ رد {label}، لكن لم يكن فيه ما يمكن الاحتفاظ به.',
  '{label}: {n} new or updated facts, {known} already known.':
    '{label}: معلومات جديدة أو محدّثة: {n}، ومعروفة من قبل: {known}.',
  '{label}: {n} new or updated fact, {known} already known.':
    '{label}: معلومات جديدة أو محدّثة: {n}، ومعروفة من قبل: {known}.',
  '{label}: {n} new or updated facts.': '{label}: معلومات جديدة أو محدّثة: {n}.',
  '{label}: {n} new or updated fact.': '{label}: معلومات جديدة أو محدّثة: {n}.',
} satisfies ArabicRows;
