// Named agents and their jobs on other computers, in Arabic.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  Agents: 'الوكلاء',
  'New agent': 'وكيل جديد',
  'Edit agent': 'تعديل الوكيل',
  'Delete the agent “{name}”?': 'هل تريد حذف الوكيل «{name}»؟',
  'Describe how it looks — colours and what it wears — and it is drawn here, on this computer.':
    'صف شكله: الألوان وما يرتديه، فيُرسم هنا على هذا الكمبيوتر.',
  'Ops, Research, Finance…': 'العمليات، البحث، المالية…',
  'Its look': 'شكله',
  'a calm mint helper with headphones': 'مساعد هادئ بلون النعناع مع سماعات',
  'Runs on': 'يعمل على',
  'This computer': 'هذا الكمبيوتر',
  'has not allowed workspace agents': 'لم يسمح بوكلاء مساحة العمل',
  'Wherever it is asked': 'حيثما يُطلب منه',
  'What it may use': 'ما يُسمح له باستخدامه',
  'No folders.': 'لا توجد مجلدات.',
  'Connected apps it may use: slack, google, notion…':
    'التطبيقات المتصلة المسموح له بها: slack، google، notion…',
  'Other files on the computer': 'ملفات أخرى على الكمبيوتر',
  'The browser': 'المتصفح',
  'Who sees its work': 'من يرى عمله',
  'Just me': 'أنا فقط',
  'The team': 'الفريق',
  'Who else may change it and give it work (emails)':
    'من غيرك يستطيع تعديله وإسناد العمل إليه (عناوين البريد)',
  'Cloud workers — agents that keep working when every computer is off — are coming soon.':
    'قريبًا: وكلاء السحابة، وهم وكلاء يواصلون العمل وكل الأجهزة مغلقة.',
  'another computer': 'كمبيوتر آخر',
  'on {computer}': 'على {computer}',
  'Sent to {name} on its computer. Its progress shows here.':
    'أُرسلت إلى {name} على كمبيوتره. يظهر تقدّمه هنا.',
  'On other computers': 'على أجهزة كمبيوتر أخرى',
  'Waiting for its computer': 'بانتظار كمبيوتره',
  'asked by {name}': 'بطلب من {name}',
  'They are on the computer that ran it.': 'هي على الكمبيوتر الذي نفّذ المهمة.',
} satisfies ArabicRows;
