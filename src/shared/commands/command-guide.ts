// The voice commands that Help lists: some of each kind, in English and as somebody says them in Arabic. A test tries
// every one.

/** Said among other words. */
export const SPOKEN_MARKS = {
  'full stop': 'نقطة',
  comma: 'فاصلة',
  'question mark': 'علامة استفهام',
  'new line': 'سطر جديد',
  'new paragraph': 'فقرة جديدة',
};

/** Said alone, to the program in front. */
export const SPOKEN_COMMANDS = {
  'send it': 'أرسلها',
  'undo that': 'تراجع عن ذلك',
  'select all': 'حدد الكل',
  'copy that': 'انسخ النص',
  'scroll down': 'انزل في الصفحة',
  'open YouTube': 'افتح يوتيوب',
  'turn the volume up': 'ارفع الصوت',
};
