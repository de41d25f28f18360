// Arabic for the Team page's frame.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  Team: 'الفريق',
  Chats: 'المحادثات',
  Folders: 'المجلدات',
  'Talk with your team and the AI together. Your own tasks for the computer are on the Agent page.':
    'تحدّث مع فريقك ومع الذكاء الاصطناعي معًا. مهامك الخاصة على الكمبيوتر في صفحة الوكيل.',
  "Each folder holds one client's or project's files. Ask about them here, or in any chat.":
    'كل مجلد يضم ملفات عميل واحد أو مشروع واحد. اسأل عنها هنا أو في أي محادثة.',
  'Dorvane could not reach its server. Check the connection and try again.':
    'تعذّر على Dorvane الوصول إلى خادمه. تحقّق من الاتصال وحاول مرة أخرى.',
} satisfies ArabicRows;
