// The review prompt.
export default {
  'Enjoying Dorvane?': 'هل يعجبك Dorvane؟',
  "A few words from you help other people decide whether it's for them. It takes a minute.":
    'بضع كلمات منك تساعد غيرك على معرفة إن كان يناسبهم. لن يستغرق الأمر سوى دقيقة.',
  'Your review': 'تقييمك',
  'How many stars?': 'كم نجمة؟',
  '{n} of 5 stars': '{n} من 5 نجوم',
  '{n} of {max}': '{n} من {max}',
  'What do you use it for, and what changed?': 'فيمَ تستخدمه، وما الذي تغيّر؟',
  'Name to show': 'الاسم الظاهر',
  'Role or company (optional)': 'الوظيفة أو الشركة (اختياري)',
  Photo: 'الصورة',
  'No photo': 'بلا صورة',
  'My Google picture': 'صورتي في Google',
  'Upload a photo': 'ارفع صورة',
  'Change photo': 'غيّر الصورة',
  'Show my review, name and photo on {site}': 'اعرض تقييمي واسمي وصورتي على {site}',
  'We check every review before it appears.': 'نراجع كل تقييم قبل نشره.',
  'Ask at {email} and we take it down.': 'راسلنا على {email} وسنزيله.',
  'Send review': 'أرسل التقييم',
  'Thank you': 'شكرًا لك',
  "We read every review. Once we've checked yours, it appears on {site}.":
    'نقرأ كل تقييم. وبعد أن نراجع تقييمك سيظهر على {site}.',
  'We read every review. Yours stays with us and is never published.':
    'نقرأ كل تقييم. سيبقى تقييمك لدينا ولن يُنشر أبدًا.',
  'Pick one to five stars.': 'اختر من نجمة إلى خمس نجوم.',
  'Write a sentence or two.': 'اكتب جملة أو جملتين.',
  'Keep it under 4,000 characters.': 'اجعله أقل من 4,000 حرف.',
  'Add the name to show.': 'أضف الاسم الظاهر.',
  'Use a JPEG, PNG or WebP photo.': 'استخدم صورة بصيغة JPEG أو PNG أو WebP.',
  'That photo is too large.': 'هذه الصورة كبيرة جدًا.',
  "Couldn't reach Dorvane. Check your connection and try again.":
    'تعذّر الوصول إلى Dorvane. تحقّق من اتصالك وحاول مرة أخرى.',
  'Sign in to send a review.': 'سجّل الدخول لترسل تقييمًا.',
  'Enough photos for today. Try again tomorrow, or send it without a photo.':
    'بلغت حدّ الصور لهذا اليوم. حاول غدًا، أو أرسله بلا صورة.',
  'Leave out links and email addresses.': 'احذف الروابط وعناوين البريد الإلكتروني.',
  "Couldn't use your Google picture. Upload a photo instead, or send it without one.":
    'تعذّر استخدام صورتك في Google. ارفع صورة بدلًا منها، أو أرسله بلا صورة.',
  "Couldn't send your review. Try again in a moment.": 'تعذّر إرسال تقييمك. حاول مرة أخرى بعد قليل.',
};
