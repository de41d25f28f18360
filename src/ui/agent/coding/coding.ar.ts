// Arabic for coding jobs: their terminals on the agent card, and their list on the Jobs page.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Show terminal': 'إظهار النافذة الطرفية',
  'Bring its window to the front': 'إظهار نافذتها في المقدمة',
  'Stop this job and everything it started': 'إيقاف هذه المهمة وكل ما بدأته',
  Watching: 'قيد المتابعة',
  'No output for a while': 'لا مخرجات منذ فترة',
  'Maybe stuck': 'ربما توقفت',
  'Checking the work': 'مراجعة العمل',
  'Continuing the work': 'متابعة العمل',
  'Needs you': 'تحتاج إليك',
  'Done, checked': 'اكتملت وروجعت',
  'Partly done': 'اكتمل جزء منها',
  'Did not finish': 'لم تكتمل',
  'Finished, not verified': 'انتهت دون تحقق',
  'Coding jobs': 'مهام البرمجة',
  'Dorvane listens to each one until it ends, tells you when it finishes or asks something, and checks the work.':
    'يتابع Dorvane كل مهمة حتى تنتهي، ويخبرك عندما تكتمل أو تسأل عن شيء، ثم يراجع العمل.',
  'Follow-up {n} of {max}': 'المتابعة {n} من {max}',
  'Picked up again after a restart': 'استؤنفت متابعتها بعد إعادة التشغيل',
  'Last output {when}': 'آخر مخرجات {when}',
  'Ended {when}': 'انتهت {when}',
  'It wants a password or code. Type it in its terminal yourself.':
    'تطلب كلمة سر أو رمزًا. اكتبه بنفسك في نافذتها الطرفية.',
  "Dorvane can't type into this one. Answer it in its terminal.":
    'لا يستطيع Dorvane الكتابة في هذه. أجب عنها في نافذتها الطرفية.',
  'Press Enter': 'اضغط Enter',
  'Sent. It is carrying on.': 'أُرسلت إجابتك، والعمل مستمر.',
  'Typed into its terminal.': 'كُتبت في نافذتها الطرفية.',
  "Couldn't pass that on — answer it in the terminal.": 'تعذّر إيصال ذلك. أجب في النافذة الطرفية.',
} satisfies ArabicRows;
