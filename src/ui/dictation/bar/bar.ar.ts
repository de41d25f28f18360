// The dictation bar and its skins, in Arabic.
import { COMMAND_FAILURES } from '../../../shared/commands/command-failures.ts';

export default {
  'Start dictating': 'ابدأ الإملاء',
  'Stop dictating': 'أوقف الإملاء',
  'Listening. Press again when you are done, or Esc to cancel.':
    'أستمع إليك. اضغط مجددًا حين تنتهي، أو Esc للإلغاء.',
  'Written down now: {words}. You find them on Home.': 'كُتب الآن ما حفظته: {words}. تجده في الصفحة الرئيسية.',
  'Cancelled. Nothing was written.': 'أُلغي الإملاء، ولم يُكتب شيء.',
  'Nothing was heard. Press the microphone, talk, and press it again.':
    'لم أسمع شيئًا. اضغط الميكروفون وتكلم ثم اضغطه مجددًا.',
  'Your browser lets this page hear nothing, so dictation cannot work. Allow the microphone beside the address at the top, then press again.':
    'متصفحك يمنع هذه الصفحة من سماع أي شيء، فلا يعمل الإملاء. اسمح بالميكروفون بجانب العنوان في الأعلى، ثم اضغط مجددًا.',
  'Writing it down…': 'جارٍ كتابته…',
  Paste: 'لصق',
  'Finish and type it': 'إنهاء وكتابة النص',
  Discard: 'تجاهل',
  'Writing it down': 'أكتب كلامك',
  'Saving the note': 'أحفظ الملاحظة',
  'Finish and change the selected text': 'إنهاء وتغيير النص المحدَّد',
  'Changing the text': 'أغيّر النص المحدَّد',
  'Changed the text': 'تغيّر النص المحدَّد',
  Code: 'شيفرة',
  'Finish and write the code': 'إنهاء وكتابة الشيفرة',
  'Writing the code': 'أكتب الشيفرة',
  'Typed 1 word': 'كُتبت كلمة واحدة',
  'Typed {n} words': 'كُتبت {n} كلمة',
  "That didn't land": 'لم يُكتب النص',
  'Click to talk — or use your shortcut. Drag it to move it.':
    'انقر لتتكلم، أو استخدم اختصارك. اسحبه لتنقله.',
  'Listening {time} — click the check to finish, the cross to discard':
    'أستمع {time} — انقر علامة الصح للإنهاء، أو علامة × للتجاهل',
  'Dictation language: {language}': 'لغة الإملاء: {language}',
  'That was {language} — transcribe it again': 'لغة التسجيل {language} — حوّله إلى نص من جديد',
  'Transcribing that again as {language}…': 'أحوّل ذلك إلى نص من جديد ({language})…',
  'Could not transcribe that again.': 'تعذّر تحويل ذلك إلى نص من جديد.',
  'That dictation did not come back. Your audio was kept — try again.':
    'لم يصل نص هذا الإملاء. تسجيلك محفوظ، فحاول مجددًا.',
  'No audio was captured — try speaking longer or check your microphone':
    'لم يُسجَّل أي صوت. تكلّم مدة أطول أو تحقق من الميكروفون.',
  'Dictation failed': 'تعذّر الإملاء',
  'Microphone unavailable': 'الميكروفون غير متاح',
  '1 minute left — hands-free stops at 20 minutes':
    'بقيت دقيقة — يتوقف الإملاء دون استخدام اليدين بعد 20 دقيقة',
  'No text box was selected — click one, then Paste.': 'لم يُحدَّد مربع نص — انقر على مربع، ثم «لصق».',
  "Didn't land? Click a text box, then Paste.": 'لم يُكتب النص؟ انقر على مربع نص، ثم «لصق».',
  "Couldn't type it here — it's on your clipboard. Press Ctrl+V to paste.":
    'تعذّرت الكتابة هنا — النص في الحافظة. اضغط Ctrl+V للصقه.',
  'Earlier words were not typed. See Home.': 'لم تُكتب كلماتك السابقة. تجدها في الرئيسية.',
  'Earlier words were not typed, nor kept.': 'لم تُكتب كلماتك السابقة، ولم تُحفظ.',
  'The microphone was disconnected': 'انفصل الميكروفون',
  'The microphone is muted': 'الميكروفون مكتوم',
  "No sound came from “{microphone}”. Check it, or choose another in your computer's sound settings.":
    'لم يصل أي صوت من «{microphone}». تحقق منه، أو اختر غيره في إعدادات الصوت بكمبيوترك.',
  Graphite: 'جرافيت',
  "The brand's own. Reads as a deliberate object over anything.": 'لون العلامة نفسها. يبدو واضحًا فوق أي شيء.',
  Midnight: 'منتصف الليل',
  'Cooler and bluer. Disappears into a dark editor rather than sitting on it.':
    'أبرد وأكثر زرقة. يذوب في المحرر الداكن بدل أن يطفو فوقه.',
  Ink: 'حبر',
  'Near black. The quietest of the six — for people who want it to vanish.':
    'شبه أسود. أهدأ الستة — لمن يريده أن يختفي.',
  Paper: 'ورق',
  'Light. The only one that works over a white document without a dark block on it.':
    'فاتح. الوحيد الذي يناسب مستندًا أبيض دون كتلة داكنة فوقه.',
  Pine: 'صنوبر',
  'Deep green. Warmer than graphite, and it keeps the check in the family.':
    'أخضر عميق. أدفأ من الجرافيت، وينسجم مع علامة الصح.',
  Plum: 'برقوق',
  'Loud on purpose. Hard to lose on a busy screen or a second monitor.':
    'لافت عن قصد. يصعب أن يضيع على شاشة مزدحمة أو شاشة ثانية.',
  // Voice coding
  'Quillet is writing…': 'يكتب Quillet…',
  'Quillet is working on your selection…': 'يعمل Quillet على النص المحدَّد…',
  "Quillet couldn't write code just now — typed what you said instead.":
    'تعذّر على Quillet كتابة الشيفرة الآن، فكُتب ما قلته.',
  "Quillet couldn't write that just now — typed what you said instead.":
    'تعذّر على Quillet كتابة ذلك الآن، فكُتب ما قلته.',
  "Quillet couldn't do that just now — your text is unchanged. Try again in a moment.":
    'تعذّر على Quillet فعل ذلك الآن، ولم يتغير نصك. حاول مجددًا بعد قليل.',
  "Quillet couldn't find this project's files.": 'لم يجد Quillet ملفات هذا المشروع.',
  'Save a code snippet from a code file, so Quillet knows the language.':
    'احفظ مقتطفات الشيفرة من داخل ملف شيفرة، ليعرف Quillet لغتها.',
  "Quillet couldn't write that snippet — try again in a moment.":
    'تعذّر على Quillet كتابة هذا المقتطف. حاول مجددًا بعد قليل.',
  'Saved as the code snippet "{name}".': 'حُفظ مقتطف الشيفرة باسم «{name}».',
  'The code snippet "{name}" could not be deleted.': 'تعذّر حذف مقتطف الشيفرة «{name}».',
  "The code is in, but the snippet couldn't be saved.": 'كُتبت الشيفرة، لكن تعذّر حفظ المقتطف.',
  'No code snippet called "{name}".': 'لا يوجد مقتطف شيفرة باسم «{name}».',
  'Deleted the code snippet "{name}".': 'حُذف مقتطف الشيفرة «{name}».',
  "{agent} didn't start.": 'لم يبدأ {agent}.',
  'Handed to {agent}.': 'سُلّمت المهمة إلى {agent}.',
  "Handed to {agent} — it's working in the terminal window.":
    'سُلّمت المهمة إلى {agent}، وهو يعمل في نافذته الطرفية.',
  "Quillet couldn't tell which project this is. Open its folder in your editor, then ask again.":
    'تعذّر على Quillet معرفة المشروع. افتح مجلده في محررك، ثم اطلب مجددًا.',
  'No coding agent is installed on this computer.': 'لا يوجد وكيل برمجة على هذا الكمبيوتر.',
  "Your coding agent can't take work right now.": 'لا يستطيع وكيل البرمجة استلام عمل الآن.',
  // Voice commands, and commands over a selection
  "That didn't work — {reason}.": 'لم ينجح ذلك: {reason}.',
  'Could not save that note — {reason}.': 'تعذّر حفظ الملاحظة: {reason}.',
  ...COMMAND_FAILURES,
  'Nothing was said — hold the key and say what to do with the text.':
    'لم تقل شيئًا. اضغط المفتاح مطولًا وقل ما تريد فعله بالنص.',
  'Nothing was selected — highlight some text, then say what to do with it.':
    'لم يُحدَّد نص. حدّد نصًا ثم قل ما تريد فعله به.',
  'Could not rewrite that — the text was left alone.': 'تعذّرت إعادة الصياغة، وبقي النص كما هو.',
  'No change needed': 'لا حاجة إلى تغيير',
  'Could not replace the selection — the rewrite is on your clipboard.':
    'تعذّر استبدال النص المحدَّد، والصياغة الجديدة في حافظتك.',
  'Rewrite copied — paste it where you want it': 'نُسخت الصياغة الجديدة. الصقها حيث تريد.',
};
