// How an exchange with a tool server on the web failed, as the main process says it.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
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
  'The server did not finish within {minutes} minutes.': 'لم ينتهِ الخادم خلال {minutes} دقيقة.',
  'The server stopped answering for {seconds} s.': 'توقف الخادم عن الرد {seconds} ثانية.',
  'The server refused this sign-in (it may need more permissions).':
    'رفض الخادم تسجيل الدخول هذا (ربما يحتاج إلى صلاحيات أخرى).',
  'The server did not accept the sign-in ({detail}).': 'لم يقبل الخادم تسجيل الدخول ({detail}).',
  'The server refused to register Dorvane ({detail}).': 'رفض الخادم تسجيل Dorvane لديه ({detail}).',
} satisfies ArabicRows;
