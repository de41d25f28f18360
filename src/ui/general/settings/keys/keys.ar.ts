// Arabic for the keys settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Always on': 'مفعّل دائمًا',
  "Wayland doesn't let apps listen to the keyboard, so Dorvane's keys only work while an X11 app is in front.":
    'لا يسمح Wayland للتطبيقات بالاستماع إلى لوحة المفاتيح، لذا لا تعمل مفاتيح Dorvane إلا وأحد تطبيقات X11 في المقدمة.',
  'Say “Hey Dorvane” to start the agent from anywhere, or pick the X11 session on your sign-in screen to have every key.':
    'قل «Hey Dorvane» لتبدأ الوكيل من أي مكان، أو اختر جلسة X11 من شاشة الدخول لتعمل كل المفاتيح.',
  'Your dictations are pasted through ydotool, so they reach every app.':
    'يُلصق إملاؤك عبر ydotool، فيصل إلى كل التطبيقات.',
  'Install ydotool so your dictations reach every app. Until then they go into X11 apps and stay on the clipboard, ready to paste.':
    'ثبّت ydotool ليصل إملاؤك إلى كل التطبيقات. وحتى ذلك الحين يصل إلى تطبيقات X11 ويبقى في الحافظة جاهزًا للصق.',
  "You're on Wayland": 'أنت تستخدم Wayland',
  'Ctrl+Space also switches your input method': 'الاختصار Ctrl+Space يبدّل طريقة الإدخال أيضًا',
  'This computer has a Chinese, Japanese or Korean keyboard, where Ctrl+Space can change the input language too. If that gets in the way, hold Ctrl on its own to dictate, or turn on Modifier shortcuts and use Ctrl+Shift.':
    'على هذا الكمبيوتر لوحة مفاتيح صينية أو يابانية أو كورية، وفيها قد يغيّر Ctrl+Space لغة الإدخال أيضًا. إن أزعجك ذلك فاضغط Ctrl وحده مطولًا للإملاء، أو فعّل اختصارات مفاتيح التعديل واستخدم Ctrl+Shift.',
  'Hold Caps Lock, say what to do, let go to send. Shift+Caps Lock still types capitals.':
    'اضغط Caps Lock مطولًا وقل ما تريد، ثم ارفع يدك للإرسال. ويبقى Shift+Caps Lock للأحرف الكبيرة.',
  'Hold Caps Lock, say what to do, let go to send.': 'اضغط Caps Lock مطولًا وقل ما تريد، ثم ارفع يدك للإرسال.',
  'Say it to start the agent hands-free. This computer listens for it, and what sounds like it is then turned into text as a dictation is, to make sure.':
    'قلها لتبدأ الوكيل دون استخدام اليدين. يستمع إليها هذا الكمبيوتر، ثم يُحوَّل ما يشبهها إلى نص، كما يُحوَّل الإملاء، للتأكد منه.',
  'Opens a small list by the bar: pick one language for your next dictation, or keep it until you change it.':
    'يفتح قائمة صغيرة بجوار الشريط: اختر لغة لإملائك التالي، أو ثبّتها حتى تغيّرها.',
  'Press it and say a note from anywhere. It lands on the Notes page. Say “remind me” or “wake me” with a time, and that is set too.':
    'اضغطه وقل ملاحظة من أي مكان. تصل إلى صفحة الملاحظات. وإن قلت «ذكّرني» أو «أيقظني» مع وقت، ضُبط ذلك أيضًا.',
  "Press it and say a note for the meeting being recorded, or the last one. It goes into that meeting's notes.":
    'اضغطه وقل ملاحظة للاجتماع الجاري تسجيله أو للأخير، فتُضاف إلى ملاحظات ذلك الاجتماع.',
  'Press to start live voice; press again to stop. Say what to open, search or type, and it happens as you speak.':
    'اضغط لبدء الصوت المباشر، ومرة أخرى لإيقافه. قل ما تريد فتحه أو البحث عنه أو كتابته فيحدث وأنت تتكلم.',
  'Quillet is off in Settings → Text, so this types what you say.':
    'Quillet متوقف في الإعدادات ← النص، فيُكتب كلامك كما تقوله.',
  "Press it in a code file and say what to write; it goes in at your cursor. In an AI chat, say file names and they become the project's files.":
    'اضغطه في ملف برمجي وقل ما تريد كتابته فيُدرج عند المؤشر. وفي محادثة ذكاء اصطناعي، قل أسماء الملفات فتصير ملفات المشروع.',
  'Hold Ctrl on its own, talk after a second, let go to type it. Ctrl shortcuts are unaffected.':
    'اضغط Ctrl وحده مطولًا وتكلّم بعد ثانية، ثم ارفع يدك ليكتب. لا تتأثر اختصارات Ctrl.',
  'Stop the agent': 'إيقاف الوكيل',
  'Modifier shortcuts': 'اختصارات مفاتيح التعديل',
  'Ctrl+Shift or Ctrl+Ctrl to start and stop. Ctrl+Shift+Shift keeps listening through pauses.':
    'استخدم Ctrl+Shift أو Ctrl+Ctrl للبدء والإيقاف، وCtrl+Shift+Shift لمواصلة الاستماع رغم التوقفات.',
  'Talk to the agent: hold it and say what to do, or tap it once to talk hands-free.':
    'لتكلّم الوكيل: اضغطه مطولًا وقل ما تريد، أو انقره مرة لتتكلم دون استخدام اليدين.',
  'What the agent key does': 'وظيفة مفتاح الوكيل',
  'Hold to talk sends when you let go. Press to start listens until you press again.':
    'الضغط المطول يرسل حين ترفع يدك، والضغط للبدء يستمع حتى تضغط مرة أخرى.',
  'Hold to talk': 'اضغط مطولًا لتتكلم',
  'Press to start': 'اضغط للبدء',
  'Select text, press it and say what to change. The rewrite replaces the selection.':
    'حدّد نصًا، ثم اضغط الاختصار وقل ما تريد تغييره، فتحلّ الصياغة الجديدة محل التحديد.',
  'Hold it and say the next thing to the last run. It sends when you let go.':
    'اضغطه مطولًا وقل طلبك التالي لآخر مهمة. يُرسل حين ترفع يدك.',
  'SAYING IT INSTEAD': 'بالصوت بدل المفاتيح',
  'How easily it wakes': 'حساسية التنبيه',
  'Eager if it misses you over music. Strict if it wakes when nobody said it.':
    'اختر «حساس» إن لم يسمعك مع الموسيقى، و«صارم» إن تنبّه دون أن يناديه أحد.',
  Strict: 'صارم',
  Normal: 'عادي',
  Eager: 'حساس',
  'MORE WAYS TO START': 'طرق أخرى للبدء',
  'Hold “{key}” to dictate': 'اضغط «{key}» مطولًا للإملاء',
  'Hold {key} for {seconds}s, talk, let go to type it. The typed letters are deleted in text fields.':
    'اضغط {key} مدة {seconds} ث، وتكلّم، ثم ارفع إصبعك ليُكتب كلامك. تُحذف الأحرف المكتوبة في حقول النص.',
  'Hold “{key}” to talk to the agent': 'اضغط «{key}» مطولًا لتكلّم الوكيل',
  'Hold {key}, say what to do, let go to send. The typed letters are deleted in text fields.':
    'اضغط {key} مطولًا وقل ما تريد، ثم ارفع يدك للإرسال. تُحذف الأحرف المكتوبة في حقول النص.',
  'Does the shortcut reach us?': 'هل يصل إلينا الاختصار؟',
  'Switching capitals back off after Caps Lock is used as the agent key is not on {os} yet; press Caps Lock once more afterwards, or use the “Agent” shortcut.':
    'إيقاف الأحرف الكبيرة بعد استخدام Caps Lock مفتاحًا للوكيل غير متاح على {os} بعد؛ اضغط Caps Lock مرة أخرى بعدها، أو استخدم اختصار «الوكيل».',
  'It works once your browser is connected.': 'يعمل بعد أن يتصل متصفحك.',
  'It listens once your browser is connected.': 'يستمع بعد أن يتصل متصفحك.',
  "It can't listen yet: this copy of Dorvane has no wake-word models.":
    'لا يستطيع الاستماع بعد: هذه النسخة من Dorvane ليست فيها نماذج كلمة التنبيه.',

  // Whether a shortcut arrives
  'If pressing it does nothing, check here before changing anything else.':
    'إن لم يحدث شيء عند الضغط، فتحقق من هنا قبل تغيير أي شيء آخر.',
  'Press {chord} now…': 'اضغط \u2068{chord}\u2069 الآن…',
  'Nothing arrived. Another app is probably taking that key first.':
    'لم يصل شيء. يُرجَّح أن تطبيقًا آخر يأخذ هذا المفتاح أولًا.',
  'Got it — {chord} reaches Dorvane.': 'وصل الاختصار \u2068{chord}\u2069 إلى Dorvane.',
  'That was {chord}, not {expected}. Either press the right one, or set {chord} as the shortcut.':
    'وصل \u2068{chord}\u2069 لا \u2068{expected}\u2069. اضغط الصحيح، أو اجعل \u2068{chord}\u2069 هو الاختصار.',
} satisfies ArabicRows;
