// Why a step did not succeed, in Arabic. Its tool says it in English, to the model, and in more words than anybody could
// translate beforehand; so a person who reads Arabic is told of which kind the problem was.
import type { UiLanguage } from '../settings/settings.ts';
import type { RunStep } from './run.ts';

/** By the code of the failure. */
export const PROBLEMS: Readonly<Record<string, string>> = {
  // It was not tried
  ASK_MODE: 'وضع السؤال يقرأ ويجيب فقط.',
  BAD_ARGS: 'كان الطلب ناقصًا أو غير صحيح.',
  NO_SUCH_TOOL: 'لا توجد أداة بهذا الاسم.',
  NO_TARGET: 'لم يُعثر على العنصر المقصود.',
  GOING_IN_CIRCLES: 'تكررت وأعطت النتيجة نفسها كل مرة، فتوقف تكرارها.',
  GIVING_UP: 'فشلت مرات متتالية، فتوقف تكرارها.',
  DEAD_TARGET: 'لم يكن للضغط أي أثر، فتوقف تكراره.',
  WOULD_REPLACE_ALL: 'كانت ستستبدل المستند كله، فلم تُنفَّذ.',
  COPY_FIRST: 'يحتاج المستند إلى نسخة منه أولًا، فلم تُنفَّذ.',
  SECRET_REFERENCE: 'كانت سترسل رمزًا مكان بيانات سرية.',
  NOT_A_CALENDAR_TASK: 'لم يُطلب موعد في التقويم، فلم تُنفَّذ.',
  SLOW_SCAN: 'كانت ستبحث في القرص كله، فلم تُنفَّذ.',
  USE_FILES_TOOLS: 'لم يتضح أي ملف سيتغيّر، فلم تُنفَّذ.',

  // It needs a yes
  NOT_ASKED: 'تحتاج إلى موافقتك، فلم تُنفَّذ.',
  NOT_APPROVED_RECIPIENT: 'لم توافق على هذا المستلم، فلم يُرسل شيء.',
  OTHER_CHAT: 'كانت محادثة أخرى مفتوحة غير التي وافقت عليها، فلم يُرسل شيء.',
  DECLINED: 'لم تحصل على الموافقة.',
  REFUSED: 'رُفض ذلك.',
  NOT_ALLOWED: 'هذا غير مسموح.',

  // It found something amiss
  TIMEOUT: 'استغرقت وقتًا أطول من اللازم.',
  MAYBE_DONE: 'لم يصل رد، وربما تمّت رغم ذلك.',
  NOT_CONNECTED: 'لا يوجد اتصال بما تحتاج إليه.',
  NOT_FOUND: 'لم يُعثر على المطلوب.',
  COVERED: 'شيء آخر يغطي هذا العنصر.',
  STALE_REF: 'تغيّرت الصفحة منذ قراءتها.',
  EMPTY_PAGE: 'لم يظهر في الصفحة أي نص.',
  OFF_SCREEN: 'هذا الموضع خارج الشاشة.',
  NOTHING_HAPPENED: 'لم يتغيّر شيء.',
  UNPROVEN: 'لم يظهر أنها تمّت.',
  WINDOW_NOT_FOUND: 'لم يُعثر على النافذة.',
  APP_NOT_FOUND: 'لم يُعثر على التطبيق.',
  APP_NOT_RUNNING: 'التطبيق غير مفتوح.',
  LAUNCH_FAILED: 'تعذّر الفتح.',
  NO_MEDIA_SESSION: 'لا يُشغَّل شيء الآن.',
  NO_CODING_AGENT: 'لا يوجد وكيل برمجة على هذا الجهاز.',
  SIGN_IN: 'يلزم أن تسجّل الدخول من جديد.',
  EXIT: 'انتهى الأمر بخطأ.',
  THREW: 'حدث خطأ غير متوقع.',
  INTERNAL: 'حدث خطأ غير متوقع.',
  CANCELLED: 'أُلغيت.',
};

/** Undefined for a step that went well. A problem of no known kind is shown as its tool says it. */
export function stepProblem(
  { error, errorCode = '' }: Pick<RunStep, 'error' | 'errorCode'>,
  language: UiLanguage,
): string | undefined {
  const problem = language === 'ar' && Object.hasOwn(PROBLEMS, errorCode) ? PROBLEMS[errorCode] : undefined;
  return error && (problem ?? error);
}
