// Whether an Arabic «لا» with more words behind it only says why. «لا، ابعته لسعاد» asks for something else instead.
// Words are in the spelling of `normalizeForMatch`.

const NO = /^(?:(?:لا|لاء|كلا) )+(?:(?:يا \S+|والله|طبعا) )?(?=\S)/;

const ORDERS = new RegExp(
  `(?:^| )و?(?:${[
    '(?:ابعت|ابعث|ارسل|رسل|بعت|طرش|دز|احجز|اكتب|غير(?!نا|ت)|بدل(?!نا|ت)|عدل|صلح|زود|ضيف|اضف|حط|شيل|امسح|احذف|ادفع|سدد|اطلب)\\S*',
    '(?:اشتر|انقل|اعمل|سوي|شوف|قول|هات|جيب|استخدم|اختار|اختر|خد|خذ|كمل|نفذ|يلا|بس)\\S*',
    // «خليها لستة», but not «خليه شغال»
    'خلي?\\S*(?! (?:مكان|زي|متل|مثل|شغال|عند|كده|كذا|هيك)\\S*)',
  ].join('|')})(?= |$)`,
);
/** «لا قصدي سارة التانية» */
const MEANS_ANOTHER = /(?:^| )(?:عايز|عاوز|ابي|ابغي|بدي|قصد|اقصد|قلت|طلبت|محتاج(?! ?ه))\S*/;
/** What a reason is made of, and no other choice: «لسه محتاجه», «شو عم تعمل», «ده واجب البنت» */
const REASON =
  /(?:^| )(?:لسه|مش|مو|مب|ما|لم|ليس|عندي|حرام|عيب|خليه|خليها|خليهم|خلاص|بطلنا?|غيرنا|غيرت|انتظر)(?: |$)|^(?:انا|احنا|انت|انتي|هو|هي|هم|فيه|شو|ايش|وش|ده|دي|هذا|هذي) \S+ ?\S*/;
/** «لا تلمسه», but not «لا تتردد» or «لا ترسل الصفحة الأخيرة» */
const FORBIDS =
  /^لا ت(?!ت?وقف|تردد|خاف|خف|قلق|نس|سال|حتاج|تعب|هتم|شيل هم)\S{2,}(?: (?:الحين|هالحين|هلا|هلق|دلوقتي|الان|ابدا|خلاص))?$/;

export function refusesWithReason(words: string): boolean {
  if (FORBIDS.test(words)) return true;
  const reason = words.replace(NO, '');
  return reason !== words && REASON.test(reason) && !ORDERS.test(reason) && !MEANS_ANOTHER.test(reason);
}
