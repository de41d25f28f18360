// Why a tool server cannot be used, in Arabic.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Needs you to sign in.': 'يحتاج إلى تسجيل دخولك.',
  'The server needs you to sign in.': 'يحتاج الخادم إلى تسجيل دخولك.',
  'The server reported an error.': 'أبلغ الخادم عن خطأ.',
  'The server refused the sign-in ({detail}).': 'رفض الخادم تسجيل الدخول ({detail}).',
  'The sign-in answer had no code. Try again.': 'لم يكن في رد تسجيل الدخول رمز. حاول مجددًا.',
  'The server sent no access token.': 'لم يرسل الخادم رمز وصول.',
  'The server sent a "{type}" token, which MCP does not use.':
    'أرسل الخادم رمزًا من نوع «{type}» لا يستخدمه MCP.',
  'No such server.': 'لا يوجد خادم كهذا.',
  '{name} did not answer "{method}" within {seconds}s': 'لم يردّ {name} على «{method}» خلال {seconds} ث',
  '{name} stopped: {line}': 'توقف {name}: {line}',
  '{name} stopped before it answered.': 'توقف {name} قبل أن يردّ.',
  '{name} stopped before it answered (exit {code}).': 'توقف {name} قبل أن يردّ (رمز الخروج {code}).',
  'It printed nothing, which usually means the command it runs is not on this machine.':
    'لم يطبع شيئًا، ويعني ذلك غالبًا أن الأمر الذي يشغّله غير موجود على هذا الجهاز.',
  'Dorvane has no built-in server called "{name}".': 'لا خادم مدمجًا في Dorvane باسم «{name}».',
  'the bundled Chrome DevTools server is missing from this installation.':
    'خادم Chrome DevTools المدمج غير موجود في هذا التثبيت.',
  "Chrome DevTools needs Node 20.19 or newer on this machine and none was found. Dorvane's own Node is {version}, which that server refuses. Install Node from {site} and turn this back on.":
    'يحتاج Chrome DevTools إلى Node 20.19 أو أحدث على هذا الجهاز، ولم يُعثر عليه. إصدار Node في Dorvane هو {version}، ويرفضه هذا الخادم. ثبّت Node من {site} ثم شغّل هذا من جديد.',
  'The server answered {status}: {body}': 'ردّ الخادم بالرمز {status}: {body}',
  'The server answered {status}': 'ردّ الخادم بالرمز {status}',
  'The server answered with nothing.': 'كان ردّ الخادم فارغًا.',
  'That is the address of a web page, not of a tool server.': 'هذا عنوان صفحة ويب وليس عنوان خادم أدوات.',
  "The server's answer was for a different request.": 'جاء ردّ الخادم على طلب آخر.',
  "The server's answer was too large.": 'جواب الخادم أكبر من اللازم.',
  "The server's stream ended without an answer.": 'انقطع اتصال الخادم قبل أن يردّ.',
  "The server's answer to initialize was not MCP.": 'هذا الخادم لا يتحدث MCP.',
  'The server speaks MCP {version}, which this version of Dorvane does not.':
    'يستخدم الخادم إصدار MCP ‏{version}، ولا تدعمه هذه النسخة من Dorvane.',
  'The server sends its messages on to another site: {site}. Nothing was sent there.':
    'يحوّل الخادم رسائله إلى موقع آخر: {site}. لم يُرسل شيء إلى هناك.',
  'The server sends its messages on in a circle.': 'يحوّل الخادم رسائله في حلقة لا تنتهي.',
  'The server did not finish within {minutes} minutes.': 'لم ينتهِ الخادم خلال {minutes} دقيقة.',
  'The server stopped answering for {seconds} s.': 'توقف الخادم عن الرد {seconds} ثانية.',
  'The server refused this sign-in (it may need more permissions).':
    'رفض الخادم تسجيل الدخول هذا (ربما يحتاج إلى صلاحيات أخرى).',
  'The server did not accept the sign-in ({detail}).': 'لم يقبل الخادم تسجيل الدخول ({detail}).',
  'The server refused to register Dorvane ({detail}).': 'رفض الخادم تسجيل Dorvane لديه ({detail}).',
} satisfies ArabicRows;
