// Arabic for the settings of the agent's voice and of reading aloud.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'HOW IT SPEAKS': 'كيف يتحدث',
  'Speak out loud': 'التحدث بصوت مسموع',
  "The agent says what it's doing and reads out the result.": 'يقول الوكيل ما يفعله ويقرأ النتيجة.',
  'Where the voice comes from': 'مصدر الصوت',
  'A natural voice that runs on this computer. It downloads once, then works offline.':
    'صوت طبيعي يعمل على هذا الكمبيوتر. يُنزَّل مرة واحدة ثم يعمل دون اتصال.',
  'Its voice': 'صوته',
  'How much it reads out': 'كم يقرأ',
  'The card always keeps the full text.': 'تحتفظ البطاقة دائمًا بالنص الكامل.',
  'How fast it talks': 'سرعة كلامه',
  'Takes effect mid-sentence.': 'يسري فورًا في منتصف الجملة.',
  'How loud it talks': 'علو صوته',
  '1× matches the rest of your computer.': '1× يطابق مستوى صوت كمبيوترك.',
  'Which voice reads your books': 'الصوت الذي يقرأ كتبك',
  "Separate from the agent's voice. Nothing leaves this computer.":
    'منفصل عن صوت الوكيل. لا شيء يغادر هذا الكمبيوتر.',
  'Start reading as soon as something opens': 'ابدأ القراءة فور فتح أي شيء',
  'Off, the reader opens on the first sentence and waits for play. On, it starts talking.':
    'عند الإيقاف يفتح القارئ على الجملة الأولى وينتظر التشغيل. وعند التفعيل يبدأ القراءة.',
  'Follow the voice down the page': 'تتبّع الصوت في الصفحة',
  'Keeps the sentence being read in view. Never while paused.':
    'يُبقي الجملة المقروءة ظاهرة، إلا في أثناء الإيقاف المؤقت.',
  'Turn the page with the reading': 'قلب الصفحة مع القراءة',
  'Off, the voice carries on and the page stays where you put it.':
    'عند الإيقاف يواصل الصوت وتبقى الصفحة حيث تركتها.',
} satisfies ArabicRows;
