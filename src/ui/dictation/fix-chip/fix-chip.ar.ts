// The fix chip, in Arabic, with what the main process says of a fix.
export default {
  'Fix with Dorvane': 'صحّح مع Dorvane',
  'Fixing…': 'جارٍ التصحيح…',
  'Fixing… {done} of {total}': 'جارٍ التصحيح… {done} من {total}',
  Fixed: 'تم التصحيح',
  'Already fine': 'النص سليم',
  'Could not fix that': 'تعذّر تصحيحه',
  'Copied it instead': 'نُسخ بدلًا من لصقه',
  'Not replaced — copied': 'لم يُستبدل، لكنه نُسخ',
  'Sign in to Dorvane first': 'سجّل الدخول إلى Dorvane أولًا',
  'Nothing selected': 'لم تحدد نصًا',
  'Only {n} characters': '{n} أحرف فقط',
  'Too long — {n} characters': 'طويل جدًا: {n} حرف',
};
