// Why a voice command was not carried out, in Arabic: the bar and the agent's card put it into a sentence.
export const COMMAND_FAILURES: Readonly<Record<string, string>> = {
  'could not open {name}': 'تعذّر فتح {name}',
  '{name} did not come to the front': 'لم تظهر نافذة {name} في المقدمة',
  'the app': 'التطبيق',
  'timed out': 'انتهت المهلة',
  'nothing could be opened': 'تعذّر فتح أي شيء',
  'the keys for that could not be pressed': 'تعذّر ضغط المفاتيح اللازمة',
  'nothing was copied': 'لم يُنسخ شيء',
  'the text could not be typed': 'تعذّرت كتابة النص',
  'it could not be saved': 'تعذّر الحفظ',
  'nothing happened': 'لم يحدث شيء',
  'that link does not start with https://': 'لا يبدأ الرابط بـ ‎https://',
  'that snippet has been deleted': 'حُذف هذا المقتطف',
  'notes are read-only in Incognito': 'لا تُحفظ الملاحظات في الوضع الخفي',
  'it is not clear which alarm you mean': 'ليس واضحًا أي منبّه تقصد',
};
