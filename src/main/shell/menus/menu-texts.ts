// The texts of the tray's and the bar's menus, in the interface's language.
import { wordedBy } from '../../core/store/interface-words.ts';

export const menuText = wordedBy({
  'Update Dorvane': 'تحديث Dorvane',
  'Quit Dorvane': 'إنهاء Dorvane',
  'Open Dorvane': 'فتح Dorvane',
  Settings: 'الإعدادات',
  'Open the log file': 'فتح ملف السجل',
  'Start recording': 'بدء التسجيل',
  'Stop recording': 'إيقاف التسجيل',
  'Stop listening': 'إيقاف الاستماع',
  'Talk to the agent': 'التحدث إلى الوكيل',
  "Hand Dorvane's browser back…": 'إعادة متصفح Dorvane إليه…',
  "Watch Dorvane's browser": 'مشاهدة متصفح Dorvane',
  'Take notes for this meeting': 'تدوين ملاحظات هذا الاجتماع',
  'Stop taking notes': 'إيقاف تدوين الملاحظات',
  'Stop recording this meeting': 'إيقاف تسجيل هذا الاجتماع',
  'Stop and delete the recording': 'إيقاف التسجيل وحذفه',
  'Meeting language': 'لغة الاجتماع',
  'Detect automatically': 'التعرف تلقائيًا',
  'Copy last transcript': 'نسخ آخر إملاء',
  'Reset bar position': 'إعادة الشريط إلى موضعه',
  'Show the bars': 'إظهار الشريطين',
  'Hide the bars': 'إخفاء الشريطين',
  'Give feedback…': 'أبدِ رأيك…',
});
