// What a job asks by itself. A question is stored as it was asked, and so in the language that the interface has then.
import { wordedBy } from '../../../core/store/interface-words.ts';

export const ownQuestion = wordedBy({
  'What should I do next for "{title}"?': 'ماذا أفعل بعد ذلك في «{title}»؟',
  '"{title}" has failed three times. The last attempt ended with: {reason}. What should I do differently?':
    'فشلت المرحلة «{title}» ثلاث مرات. انتهت آخر محاولة بهذا: {reason}. ما الذي أغيّره؟',
  'Not proved: {missing}': 'لم يثبت: {missing}',
  'Earlier I was about to: {title}. I cannot tell whether it went through. Check, then say yes to do it again or no if it already happened.':
    'كنت على وشك تنفيذ هذا: {title}. لا أعرف هل تمّ. تحقّق، ثم قل «نعم» لأعيده، أو «لا» إن كان قد تمّ.',
});
