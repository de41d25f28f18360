// The months as Egypt and the Gulf, the Levant and Iraq, and North Africa name them, in the spelling of
// `normalizeArabic`.

/** From January on. */
export const ARABIC_MONTHS: readonly (readonly string[])[] = [
  'يناير,كانون الثاني,جانفي',
  'فبراير,شباط,فيفري',
  'مارس,اذار',
  'ابريل,نيسان,افريل',
  'مايو,ايار,ماي',
  'يونيو,يونيه,حزيران,جوان',
  'يوليو,يوليه,تموز,يوليوز,جويليه',
  'اغسطس,اب,غشت,اوت',
  'سبتمبر,ايلول,شتنبر',
  'اكتوبر,تشرين الاول',
  'نوفمبر,تشرين الثاني,نونبر',
  'ديسمبر,كانون الاول,دجنبر',
].map((names) => names.split(','));

/** Those of the Hijri calendar, from Muharram on. */
export const HIJRI_MONTHS: readonly (readonly string[])[] = [
  'محرم',
  'صفر',
  'ربيع الاول',
  'ربيع الثاني,ربيع الاخر',
  'جمادي الاولي',
  'جمادي الاخره,جمادي الثانيه',
  'رجب',
  'شعبان',
  'رمضان',
  'شوال',
  'ذو القعده,ذي القعده',
  'ذو الحجه,ذي الحجه',
].map((names) => names.split(','));
