// Arabic for why a coding job ended, or stands, as it does. The main process writes these sentences.
import { CODING_REASONS } from '../../../shared/agent/tasks/coding-reasons.ts';
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  ...CODING_REASONS,
  '{missing} of {total} planned items not mentioned': 'بنود من الخطة لم يُذكر منها شيء: {missing} من {total}',
  'files changed, but it does not say it finished': 'تغيّرت ملفات، لكنه لا يقول إنه انتهى',
  'nothing here can show the work': 'لا شيء هنا يثبت العمل',
  'it is waiting for an answer': 'ينتظر إجابة',
  'no output for {minutes} min after a question': 'لا مخرجات منذ {minutes} دقيقة بعد سؤال',
  'answered — continuing as job {id}': 'أُجيب، ويتابع في المهمة {id}',
  'your message went in as job {id}': 'وصلت رسالتك في المهمة {id}',
} satisfies ArabicRows;
