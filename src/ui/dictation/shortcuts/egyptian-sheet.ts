// The shortcut sheet as its own page in Settings words it: in Egyptian Arabic.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export const EGYPTIAN_SHEET: ArabicRows = {
  Hold: 'دوس مطوّل',
  'Right-click': 'كليك يمين',
  'Hold Ctrl to dictate': 'دوس Ctrl مطوّل عشان تملي',
  'Hold Ctrl on its own, talk after a second, let go. The words land where your cursor is.':
    'دوس Ctrl لوحده مطوّل، اتكلم بعد ثانية، وسيبه. الكلام بينزل مكان المؤشر.',
  'Press to start dictating, press again to finish.': 'دوس عشان تبدأ الإملاء، ودوس تاني عشان تخلّص.',
  'Hold it, talk, let go. The words go wherever your cursor is.':
    'دوس مطوّل، اتكلم، وسيب. الكلام بيروح مكان المؤشر.',
  'Hands-free': 'من غير إيدين',
  'Talk for as long as you like. Press it again to finish.': 'اتكلم براحتك. دوس تاني عشان تخلّص.',
  'Tap to start or stop dictating. Tap Shift twice for hands-free.':
    'دوسة تبدأ الإملاء أو توقّفه. دوس Shift مرتين عشان تملي من غير إيدين.',
  'Hold a letter': 'دوس مطوّل على حرف',
  'Hold {key}, talk, let go. The words land where your cursor is.':
    'دوس {key} مطوّل، اتكلّم، وسيبه. الكلام بينزل مكان المؤشر.',
  'Select text, press it and say what to change.': 'حدّد الكلام، دوس، وقول عايز تغيّر إيه.',
  'Pick the language for your next dictation, or keep one until you change it.':
    'اختار لغة الإملاء الجاي، أو ثبّت لغة لحد ما تغيّرها.',
  'In a code file, say “code” and what you want: clean code lands at your cursor. In an AI chat, say the files you mean.':
    'في ملف كود، قول «code» واللي انت عايزه: كود نضيف بينزل مكان المؤشر. في شات ذكاء اصطناعي، قول الملفات اللي تقصدها.',
  'Talk to the agent': 'كلّم الوكيل',
  'Hold it, say what to do, let go to send.': 'دوس مطوّل، قول يعمل إيه، وسيب عشان تبعت.',
  'Press it, say what to do, press again to send.': 'دوس، قول يعمل إيه، ودوس تاني عشان تبعت.',
  'Hold a letter for the agent': 'دوس مطوّل على حرف للوكيل',
  'Hold {key}, say what to do, let go to send.': 'دوس {key} مطوّل، قول يعمل إيه، وسيب عشان تبعت.',
  "Say the next thing to the agent's last answer.": 'كمّل كلامك على آخر رد من الوكيل.',
  "Stops the agent while it's working.": 'بيوقّف الوكيل وهو شغّال.',
  'Most spoken tasks wait until your browser is connected.':
    'أغلب المهام اللي بتقولها بتستنى لحد ما متصفحك يتوصّل.',
  'Once your browser is connected: {line}': 'لما متصفحك يتوصّل: {line}',
  'Screen aware': 'شايف الشاشة',
  'Point at something on screen, press it, and ask what it is.':
    'شاور على حاجة في الشاشة، دوس، واسأل دي إيه.',
  'Say it to start the agent without touching a key.': 'قولها عشان تشغّل الوكيل من غير ما تلمس مفتاح.',
  "Right-click text you've selected and choose Fix.": 'كليك يمين على الكلام اللي حدّدته واختار «تصحيح».',
  'Fix selection': 'صحّح المحدَّد',
  'Select text anywhere and press it to clean it up in place.': 'حدّد كلام في أي حتة ودوس عشان يتظبط في مكانه.',
  "Everything you've dictated, newest first. Pick one to put it back.":
    'كل اللي ملّيته، الأحدث الأول. اختار واحد عشان ترجّعه.',
  'Press it and say a note. Say “remind me” or “wake me” with a time, and that is set too.':
    'دوس وقول ملاحظتك. ولو قلت «فكّرني» أو «صحّيني» مع وقت، بيتظبط كمان.',
  "Press it and say a note for the meeting you're in, or the last one.":
    'دوس وقول ملاحظة للاجتماع اللي انت فيه، أو آخر اجتماع.',
  'Learn my job': 'اتعلّم شغلي',
  'Press to start learning; press again to pause or resume. Stop the visible recording to finish it.':
    'دوس عشان يبدأ يتعلّم، ودوس تاني عشان توقّف مؤقتًا أو تكمّل. وقّف التسجيل الظاهر عشان تخلّص.',
  'Press to start live voice; press again to stop. Say what to open, search or type.':
    'دوس عشان تبدأ الصوت المباشر، ودوس تاني عشان توقّفه. قول يفتح إيه، يدوّر على إيه، أو يكتب إيه.',
  'Press it in a code file and say what to write. In an AI chat, say file names.':
    'دوس في ملف كود وقول يكتب إيه. في شات ذكاء اصطناعي، قول أسامي الملفات.',
  'Reads a document or your selection aloud. Press again to pause.':
    'بيقرا مستند أو اللي حدّدته بصوت عالي. دوس تاني عشان توقّف مؤقتًا.',
  'What song is this': 'إيه الأغنية دي',
  'Press it while a song plays, and Dorvane names it. Press again to stop.':
    'دوس والأغنية شغّالة، وDorvane يقولك اسمها. دوس تاني عشان توقّف.',
};
