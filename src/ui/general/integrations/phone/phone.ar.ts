// Signing in on a phone, in Arabic.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Phone & web': 'الهاتف والويب',
  'Your chats and the agent, from any browser': 'محادثاتك والوكيل، من أي متصفح',
  "Use Dorvane from your phone, or from another computer's browser: see your chats and the agent's progress, and start tasks on this computer.":
    'استخدم Dorvane من هاتفك أو من متصفح كمبيوتر آخر: اطّلع على محادثاتك وتقدّم الوكيل، وابدأ مهام على هذا الكمبيوتر.',
  'Show a sign-in code': 'اعرض رمز تسجيل الدخول',
  'Sign-in code': 'رمز تسجيل الدخول',
  "Scan this with your phone's camera.": 'امسح هذا بكاميرا هاتفك.',
  'The code works once, for {seconds} more seconds.': 'يعمل الرمز مرة واحدة، ولمدة {seconds} ثانية أخرى.',
  '{device} wants to sign in to your account.': 'يريد {device} تسجيل الدخول إلى حسابك.',
  'A browser': 'متصفح',
  'Approve only if it is you, holding that device now.': 'لا توافق إلا إذا كنت أنت من يمسك ذلك الجهاز الآن.',
  Approve: 'موافقة',
  Refuse: 'رفض',
  'Approved. Finishing on your phone…': 'تمت الموافقة. يُستكمل الدخول على هاتفك…',
  'Signed in. You can close this.': 'تم تسجيل الدخول. يمكنك إغلاق هذه النافذة.',
  'Refused. Nothing was signed in.': 'تم الرفض. لم يُسجَّل دخول أي جهاز.',
  'That code expired. Make a new one.': 'انتهت صلاحية الرمز. أنشئ رمزًا جديدًا.',
  'Signed in on': 'الأجهزة المسجَّل دخولها',
  'A phone app is coming soon.': 'تطبيق الهاتف قادم قريبًا.',
  'Pairing a device needs a hosted Dorvane service. This copy runs on your computer alone.':
    'يحتاج إقران جهاز إلى خدمة Dorvane مستضافة. تعمل هذه النسخة على كمبيوترك وحده.',
} satisfies ArabicRows;
