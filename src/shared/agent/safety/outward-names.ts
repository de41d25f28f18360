// Words in the name of a button or a link that acts on others, spends money or cannot be taken back.

export const OUTWARD_NAMES = [
  'publish|send|submit|post|delete|remove|buy|pay|purchase|checkout|order|confirm|subscribe|unsubscribe',
  'transfer|withdraw|deploy|merge|archive|share',
].join('|');

/** "مسح" is also to scan a code, and "نشرة" a bulletin. */
export const ARABIC_DELETE = 'حذف|[إا]زالة|ا?مسح(?! (?:ضوئي|ال?رمز|ال?كود))';
export const ARABIC_SEND = '[إا]رسال|[أا]رسل|ابعت|نشر(?!ة)';

export const ARABIC_OUTWARD_NAMES = [
  ARABIC_SEND,
  ARABIC_DELETE,
  'شراء|اشتر|دفع|سداد|اطلب|[إا]تمام الطلب|ت[أا]كيد|[أا]رشفة|مشاركة',
  '(?:سحب|تحويل) (?:ال)?(?:[أا]موال|رصيد|مبلغ)',
];
