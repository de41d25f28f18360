// The fix chip, in Arabic.
export default {
  'Fix with Dorvane': 'تصحيح النص مع Dorvane',
  'Fixing…': 'جارٍ التصحيح…',
  'Fixing… {done} of {total}': 'جارٍ التصحيح… {done} من {total}',
  Fixed: 'تم التصحيح',
  'Already fine': 'سليم كما هو',
  'Could not fix that': 'تعذّر التصحيح',
  'Needs a language model': 'يحتاج إلى نموذج لغوي',
  'Copied it instead': 'نُسخ بدلًا من ذلك',
  'Not replaced — copied': 'لم يُستبدل، بل نُسخ',
  'Sign in to Dorvane first': 'سجّل الدخول إلى Dorvane أولًا',
  'Nothing selected': 'لم يُحدَّد نص',
  'Only 1 character': 'حرف واحد فقط',
  'Only {n} characters': '{n} أحرف فقط',
  'Too long — {n} characters': 'أطول من اللازم: {n} حرف',
};
