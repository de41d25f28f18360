// Arabic for the terminals on the agent card.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Show terminal': 'إظهار النافذة الطرفية',
  'Bring its window to the front': 'إظهار نافذتها في المقدمة',
  'Stop this job and everything it started': 'إيقاف هذه المهمة وكل ما بدأته',
  Watching: 'قيد المتابعة',
  'No output for a while': 'لا مخرجات منذ فترة',
  'Maybe stuck': 'ربما توقفت',
  'Checking the work': 'مراجعة العمل',
  'Continuing the work': 'متابعة العمل',
  'Needs you': 'تحتاج إليك',
  'Done, checked': 'اكتملت وروجعت',
  'Partly done': 'اكتمل جزء منها',
  'Did not finish': 'لم تكتمل',
  'Finished, not verified': 'انتهت دون تحقق',
} satisfies ArabicRows;
