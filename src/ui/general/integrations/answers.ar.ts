// What the program answers to a press on this page, in Arabic. The braces stand for what it puts in.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Enter {code} on the GitHub page that just opened.': 'أدخل {code} في صفحة GitHub التي فُتحت للتو.',
  '{label} has to be set up first, on the Integrations page.': 'يجب إعداد {label} أولًا، في صفحة التكاملات.',
  '{label} refused its credentials. Enter new ones on the Integrations page.':
    'رفض {label} بيانات الدخول. أدخل غيرها في صفحة التكاملات.',
  'To disconnect {label}, remove {names} from the environment, which sets it.':
    'لفصل {label}، احذف {names} من متغيرات البيئة، فهي التي تحدده.',
  'Obsidian vault "{name}" is connected.': 'خزنة Obsidian «{name}» مرتبطة.',
  '"{name}" is connected. It has no .obsidian folder, so it may not be a vault — it still works as a folder of notes.':
    '«{name}» مرتبط. لا يحتوي على مجلد ‎.obsidian، فقد لا يكون خزنة، لكنه يعمل مجلدًا للملاحظات.',
  'GitHub refused to start the connection: {reason}': 'رفض GitHub بدء الربط: {reason}',
  'GitHub is disconnected and its token deleted from this computer. To end the grant at GitHub too, remove Dorvane at {address}.':
    'تم فصل GitHub وحذف رمزه من هذا الكمبيوتر. ولإنهاء الإذن لدى GitHub أيضًا، أزل Dorvane من {address}.',
  '{label} is disconnected here, but Google could not be told. Remove Dorvane at {address} too.':
    'تم فصل {label} هنا، لكن تعذّر إبلاغ Google. أزل Dorvane من {address} أيضًا.',
  '{label} is disconnected.': 'تم فصل {label}.',
  '{label} is not connected.': '{label} غير مرتبط.',
  '"{id}" is not connected.': '«{id}» غير مرتبط.',
  '"{id}" is not something Dorvane can connect.': 'لا يستطيع Dorvane ربط «{id}».',
  'Dorvane cannot connect {label}.': 'لا يستطيع Dorvane ربط {label}.',
  '{label} was not connected.': 'لم يكن {label} مرتبطًا.',
  '{label} is connected already.': '{label} مرتبط من قبل.',
  '{label} is connected by pasting a key.': 'يُربط {label} بلصق مفتاح.',
  '"{id}" is not connected with a key.': 'لا يُربط «{id}» بمفتاح.',
  '{label} could not be connected.': 'تعذّر ربط {label}.',
  '{label} could not be connected right now.': 'تعذّر ربط {label} الآن.',
  '{label} could not be disconnected.': 'تعذّر فصل {label}.',
  'There is nothing to connect for that. The agent uses it in your own browser or app.':
    'لا شيء يحتاج إلى ربط هنا. يستخدمه الوكيل في متصفحك أو تطبيقك.',
  'Dorvane could not remember the folder: {reason}': 'تعذّر على Dorvane حفظ المجلد: {reason}',
  'Dorvane could not forget the folder: {reason}': 'تعذّر على Dorvane نسيان المجلد: {reason}',
  'GitHub is not set up for this copy of Dorvane yet.': 'لم يُعَدّ GitHub لهذه النسخة من Dorvane بعد.',
  'GitHub refused to start the connection.': 'رفض GitHub بدء الربط.',
  'GitHub refused to start the connection ({code})': 'رفض GitHub بدء الربط ({code})',
  'Google answered {status}.': 'ردّت Google بالرمز {status}.',
  'Google gave no lasting permission.': 'لم تمنح Google إذنًا دائمًا.',
  'At most {n} Google accounts can be connected.': 'أقصى عدد لحسابات Google المرتبطة: {n}.',
  "Telegram refuses the bot's token ({reason}). Check {name}.":
    'يرفض Telegram رمز البوت ({reason}). تحقّق من {name}.',
  '{place} could not be reached ({reason}).': 'تعذّر الوصول إلى {place} ‏({reason}).',
  '{place} gave no answer ({reason}).': 'لم يردّ {place} ‏({reason}).',
  "Dorvane's server could not be reached: {reason}": 'تعذّر الوصول إلى خادم Dorvane: {reason}',
  "Dorvane's server answered {status}.": 'ردّ خادم Dorvane بالرمز {status}.',
  'The service answered {status}.': 'ردّت الخدمة بالرمز {status}.',
  'Google Calendar answered {status}.': 'ردّ تقويم Google بالرمز {status}.',
  'It may have gone through all the same: look for it before you do it again.':
    'ربما تمّ الأمر رغم ذلك. تحقّق منه قبل أن تكرره.',
  'Google refused to give a token: {reason}': 'رفضت Google إعطاء رمز: {reason}',
} satisfies ArabicRows;
