// Arabic for the help settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'What you can say while you dictate': 'ما تقوله أثناء الإملاء',
  'In the middle of a sentence, and it is done instead of written.': 'قله في وسط الجملة، فيُنفَّذ بدل أن يُكتب.',
  'ends the sentence': 'تنهي الجملة',
  'writes a comma': 'تكتب فاصلة',
  'writes a question mark': 'تكتب علامة استفهام',
  'starts a new line': 'يبدأ سطرًا جديدًا',
  'starts a new paragraph': 'تبدأ فقرة جديدة',
  'What you can say on its own': 'ما تقوله وحده',
  'As the whole of a dictation, for the program in front of you.':
    'قله وحده في إملاء، فينفّذه البرنامج الذي أمامك.',
  'presses Enter, also at the end of a dictation': 'تضغط Enter. وفي آخر الإملاء قل «اضغط Enter»',
  'takes back the last change': 'يلغي آخر تغيير',
  'selects everything': 'يحدد كل شيء',
  'copies what is selected': 'ينسخ ما حددته',
  'shows what is further down': 'يعرض ما في الأسفل',
  'opens a site': 'يفتح موقعًا',
  'makes the sound louder': 'يرفع الصوت',
  'Your settings, memory, jobs and logs are in this folder, on this computer:':
    'إعداداتك وذاكرتك ومهامك وسجلاتك في هذا المجلد على هذا الكمبيوتر:',
  'Where your data is': 'مكان بياناتك',
  'Tell us what broke, what it got wrong, or what you wish it did. It goes with your account.':
    'أخبرنا بما تعطّل، أو بما أخطأ فيه، أو بما تتمنى أن يفعله. تُرسل الملاحظة مع حسابك.',
  'What happened, and what did you expect?': 'ماذا حدث، وماذا كنت تتوقع؟',
  'Something broke': 'شيء تعطّل',
  'A job went wrong': 'مهمة لم تنجح',
  'Dictation got it wrong': 'الإملاء أخطأ',
  'I wish it could': 'أتمنى لو يستطيع',
  'An idea': 'فكرة',
  'Pick what kind of feedback this is.': 'اختر نوع الملاحظة.',
  'Say what happened first.': 'اذكر ما حدث أولًا.',
} satisfies ArabicRows;
