// What came of asking the user's other assistants what they know, in Arabic.
import type { ArabicRows } from './phrase.ts';

export default {
  // While it asks
  'Opening {label}': 'جارٍ فتح {label}',
  'Checking you are signed in to {label}': 'جارٍ التحقق من تسجيل دخولك إلى {label}',
  'Switching off {tools} in {label}': 'جارٍ إيقاف {tools} في {label}',
  'Asking {label} what it knows about you': 'جارٍ سؤال {label} عما يعرفه عنك',
  "Waiting for {label}'s answer": 'في انتظار رد {label}',
  'Asking {label} for it as text': 'جارٍ طلبه من {label} نصًا',
  "Waiting for {label}'s text answer": 'في انتظار رد {label} نصًا',
  "Checking {label}'s answer is complete": 'جارٍ التحقق من اكتمال رد {label}',
  'Asking {label} to finish its answer': 'جارٍ طلب تتمة الرد من {label}',
  "Waiting for the rest of {label}'s answer": 'في انتظار بقية رد {label}',

  // What came of it
  'Stopped. Nothing was imported.': 'توقف الاستيراد، ولم يُستورد شيء.',
  'Incognito is on, so nothing is remembered.': 'الوضع الخفي مفعّل، فلا يُتذكر شيء.',
  'The import could not start.': 'تعذّر بدء الاستيراد.',
  'The Dorvane helper in your browser is older than this app: open the extensions page, press reload on Dorvane, so the next import can read answers through their copy button.':
    'مساعد Dorvane في متصفحك أقدم من هذا التطبيق. افتح صفحة الإضافات وأعد تحميل Dorvane، ليقرأ الاستيراد التالي الردود من زر النسخ.',
  '{label} did not answer — it said "{words}". Nothing was imported from it; try again later.':
    'لم يجب {label}، بل قال: «{words}». لم يُستورد منه شيء، فحاول لاحقًا.',
  '{label} was skipped: the browser helper is not connected.': 'تُخطّي {label}، لأن مساعد المتصفح غير متصل.',
  '{label} was not asked: the import was stopped.': 'لم يُسأل {label}، لأن الاستيراد أُوقف.',
  '{label}: stopped.': '{label}: توقّف.',
  '{label} is not signed in, so nothing was imported from it. Sign in there and run the import again.':
    'لم تسجّل الدخول إلى {label}، فلم يُستورد منه شيء. سجّل الدخول هناك وأعد الاستيراد.',
  'No complete answer from {label}: {why}': 'لم يصل رد كامل من {label}: {why}',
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

  // Why no complete answer came
  '{label} answered with nothing readable, twice, instead of text': 'ردّ {label} مرتين بما لا يُقرأ بدل النص',
  '{label} answered with a {kind}, twice, instead of text': 'ردّ {label} مرتين بغير النص ({kind})',
  'the browser did not say which tab it opened for {label}': 'لم يحدد المتصفح التبويب الذي فتحه لـ {label}',
  '{label} did not show a chat box within {seconds}s': 'لم يُظهر {label} مربع المحادثة خلال {seconds} ث',
  'the question did not send in {label} — it is in the chat box; press send there and import again':
    'لم يُرسل السؤال في {label}، وهو في مربع المحادثة. اضغط الإرسال هناك ثم أعد الاستيراد',
  "{label}'s page stopped answering": 'توقفت صفحة {label} عن الرد',
  '{action} did not answer': 'لم تردّ الصفحة ({action})',
  'the Dorvane helper in your browser is older than this app. Open the extensions page, press reload on Dorvane, and import again.':
    'مساعد Dorvane في متصفحك أقدم من هذا التطبيق. افتح صفحة الإضافات، وأعد تحميل Dorvane، ثم أعد الاستيراد.',
  'could not open {url}': 'تعذّر فتح {url}',
  'the site said: {words}': 'قال الموقع: {words}',
  'no answer started within {time}': 'لم يبدأ أي رد خلال {time}',
  'no answer after {time}': 'لا رد بعد {time}',
} satisfies ArabicRows;
