// Arabic for the settings of the agent's voice and of reading aloud.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'HOW IT SPEAKS': 'كيف يتحدث',
  'Speak out loud': 'التحدث بصوت مسموع',
  "The agent says what it's doing and reads out the result.": 'يقول الوكيل ما يفعله ويقرأ النتيجة.',
  'Where the voice comes from': 'مصدر الصوت',
  'A natural voice that runs on this computer. It downloads once, then works offline.':
    'صوت طبيعي يعمل على هذا الكمبيوتر. يُنزَّل مرة واحدة ثم يعمل دون اتصال.',
  'Download now': 'نزّله الآن',
  'Download again': 'نزّله من جديد',
  Downloaded: 'تم التنزيل',
  'Not downloaded yet — about 330 MB, once.': 'لم يُنزَّل بعد: نحو 330 ميجابايت مرة واحدة.',
  'Downloaded ({size} MB). It works offline.': 'تم التنزيل ({size} ميجابايت)، ويعمل دون اتصال.',
  'Downloaded and loaded ({size} MB). It works offline.':
    'تم التنزيل والتحميل ({size} ميجابايت)، ويعمل دون اتصال.',
  'The download did not finish. It will try again by itself.': 'لم يكتمل التنزيل، وستُعاد المحاولة تلقائيًا.',
  'Needs downloading again — {reason}.': 'يحتاج إلى تنزيله من جديد: {reason}.',
  'the downloaded voice is only {size} MB and should be at least {least} MB':
    'حجم الصوت المنزَّل {size} ميجابايت فقط، وأقل ما ينبغي {least} ميجابايت',
  'the downloaded voice is {size} MB but {expected} MB was expected':
    'حجم الصوت المنزَّل {size} ميجابايت، والمتوقع {expected} ميجابايت',
  'Click a voice to hear it and pick it.': 'انقر على صوت لتسمعه وتختاره.',
  'Playing {name}…': 'يُشغَّل {name}…',
  '{name} selected.': 'اخترت {name}.',
  'The whole answer': 'الإجابة كاملة',
  'Just the headline': 'الخلاصة فقط',
  'Its voice': 'صوته',
  'Voice for {language}': 'صوت {language}',
  'It takes up about {size} MB, and is downloaded again when something in this language is read aloud.':
    'يشغل نحو {size} ميجابايت، ويُنزَّل من جديد عند قراءة شيء بهذه اللغة بصوت مسموع.',
  'For what it says in English.': 'لما يقوله بالإنجليزية.',
  'How much it reads out': 'كم يقرأ',
  'The card always keeps the full text.': 'تحتفظ البطاقة دائمًا بالنص الكامل.',
  'How fast it talks': 'سرعة كلامه',
  'Takes effect mid-sentence.': 'يسري فورًا في منتصف الجملة.',
  'How loud it talks': 'علو صوته',
  '1× matches the rest of your computer.': '\u20661×\u2069 يطابق مستوى صوت كمبيوترك.',
  'Which voice reads your books': 'الصوت الذي يقرأ كتبك',
  "For what is in English. Separate from the agent's voice, and nothing leaves this computer.":
    'لما كُتب بالإنجليزية. وهو منفصل عن صوت الوكيل، ولا شيء يغادر هذا الكمبيوتر.',
  'Start reading as soon as something opens': 'ابدأ القراءة فور فتح أي شيء',
  'Off, the reader waits until you press play.': 'عند الإيقاف ينتظر القارئ حتى تضغط زر التشغيل.',
  'Follow the voice down the page': 'تتبّع الصوت في الصفحة',
  'Keeps the sentence being read in view. Never while paused.':
    'يُبقي الجملة المقروءة ظاهرة، إلا في أثناء الإيقاف المؤقت.',
  'Turn the page with the reading': 'قلب الصفحة مع القراءة',
  'Off, the voice carries on and the page stays where you put it.':
    'عند الإيقاف يواصل الصوت وتبقى الصفحة حيث تركتها.',
  '1× — normal': '\u20661×\u2069 — عادية',
  '1× — matched': '\u20661×\u2069 — مطابق',
} satisfies ArabicRows;
