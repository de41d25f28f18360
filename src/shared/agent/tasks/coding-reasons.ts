// Arabic for the reasons that the check of a coding job gives, on the page as in notices.

export const CODING_REASONS: Readonly<Record<string, string>> = {
  '1 file changed': 'تغيّر ملف واحد',
  '{n} files changed': 'تغيّر {n} ملفات',
  'not a git folder: changes unknown': 'ليس مجلد git: التغييرات غير معروفة',
  'checks: {failed} failed, {passed} passed': 'الفحوص: فشل {failed} ونجح {passed}',
  'checks: {passed} passed': 'الفحوص: نجح {passed}',
  'checks failed': 'فشلت الفحوص',
  'it says something is left': 'يقول إن شيئًا ما بقي',
  'it ended on a question': 'انتهى بسؤال',
  'it printed nothing': 'لم يطبع شيئًا',
  'no file changed': 'لم يتغيّر أي ملف',
  'it says it finished, but git shows no file changed': 'يقول إنه انتهى، لكن git لا يُظهر أي تغيير',
  'its window was closed before it finished': 'أُغلقت نافذته قبل أن ينتهي',
  'it ran out of time': 'نفد وقته',
  'it exited with code {code}': 'خرج بالرمز {code}',
  'stopped by you': 'أوقفته أنت',
  'no output for {minutes} min': 'لا مخرجات منذ {minutes} دقيقة',
  'no output for {minutes} min — it may be waiting for input or stuck':
    'لا مخرجات منذ {minutes} دقيقة — قد ينتظر إدخالًا أو يكون عالقًا',
  'files changed, but it does not say it finished': 'تغيّرت ملفات، لكنه لا يقول إنه انتهى',
  'nothing here can show the work': 'لا شيء هنا يثبت العمل',
  'it is waiting for an answer': 'ينتظر إجابة',
  'no output for {minutes} min after a question': 'لا مخرجات منذ {minutes} دقيقة بعد سؤال',
  'answered — continuing as job {id}': 'أُجيب، ويتابع في المهمة {id}',
  'your message went in as job {id}': 'وصلت رسالتك في المهمة {id}',
  '{n} follow-up rounds used': 'استُخدمت {n} جولات للمتابعة',
};
