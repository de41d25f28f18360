// The sessions window, in Arabic.
export default {
  Sessions: 'الجلسات',
  'Search past sessions': 'ابحث في الجلسات السابقة',
  'Search what you asked for': 'ابحث فيما طلبته',
  'Nothing yet. Runs appear here the moment the first one finishes — what you asked for, how it went, and what it cost.':
    'لا شيء بعد. تظهر المهام هنا فور انتهاء أولاها — ما طلبته، وكيف سار، وكم كلّف.',
  'No session matches “{query}”.': 'لا جلسة تطابق «{query}».',
  'Clear history': 'مسح السجل',
  'Delete all {n}?': 'حذف الكل ({n})؟',
  Yes: 'نعم',
  'Untitled task': 'مهمة بلا عنوان',
  'Earlier in this conversation': 'سابقًا في هذه المحادثة',
  'You asked': 'طلبت',
  'Copy what you asked': 'نسخ ما طلبته',
  Answer: 'الإجابة',
  'This run finished without an answer.': 'انتهت هذه المهمة بلا إجابة.',
  '≈{n} h by hand': '≈{n} ساعة يدويًا',
  '≈{n} min by hand': '≈{n} دقيقة يدويًا',
  'Carry on from this one — it keeps what this run worked out':
    'تابع من هنا — يحتفظ بما توصلت إليه هذه المهمة',
  'Run again': 'أعد التشغيل',
  'Start this task over, from nothing': 'ابدأ هذه المهمة من جديد',
  'Delete this from the history': 'احذف هذه من السجل',
};
