// The Workspace page, in Arabic.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'The people of your company, their teams, and who may do what.': 'أفراد شركتك، وفرقهم، وصلاحيات كل منهم.',
  "You're invited to {org}": 'لديك دعوة إلى {org}',
  '{name} invited you as {role}.': 'دعاك {name} بصفتك {role}.',
  'You were invited as {role}.': 'دُعيت بصفتك {role}.',
  'an admin': 'مشرفًا',
  'a member': 'عضوًا',
  'Expires {date}.': 'تنتهي في {date}.',
  Accept: 'قبول',
  "You're not in a workspace": 'لست في مساحة عمل',
  'A team workspace needs a hosted Dorvane service. This copy runs on your computer alone.':
    'تحتاج مساحة عمل الفريق إلى خدمة Dorvane مستضافة. تعمل هذه النسخة على كمبيوترك وحده.',
  'Your role': 'دورك',
  Owner: 'المالك',
  Admin: 'مشرف',
  Member: 'عضو',
  'A teammate': 'زميل',
  you: 'أنت',
  Role: 'الدور',
  'No team': 'بلا فريق',
  'Remove from the workspace': 'إزالة من مساحة العمل',
  'Remove {email} from the workspace?': 'هل تريد إزالة {email} من مساحة العمل؟',
  'Invite someone': 'دعوة شخص',
  'The link in the invitation works once, only for that e-mail address, and expires in 7 days.':
    'يعمل الرابط الذي في الدعوة مرة واحدة، لعنوان البريد ذاك فقط، وينتهي خلال 7 أيام.',
  'E-mail': 'البريد الإلكتروني',
  'Send invite': 'إرسال الدعوة',
  'expires {date}': 'تنتهي في {date}',
  Withdraw: 'سحب',
  Teams: 'الفرق',
  'New team name': 'اسم الفريق الجديد',
  'Add team': 'إضافة فريق',
  'Audit log': 'سجل التغييرات',
  Show: 'عرض',
  Someone: 'شخص ما',
} satisfies ArabicRows;
