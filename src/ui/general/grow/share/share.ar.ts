// The share dialog and its picture.

export default {
  'Share your progress': 'شارك تقدّمك',
  'in a row with Dorvane · Level {n}': 'على التوالي مع Dorvane · المستوى {n}',
  'with Dorvane': 'مع Dorvane',
  'with Dorvane · Level {n}': 'مع Dorvane · المستوى {n}',
  'The picture goes to your downloads.': 'تُحفظ الصورة في مجلد التنزيلات.',
  "I'm on a {n}-day streak with Dorvane: I talk, it types and gets the work done. Join me:":
    'بلغت أيامي المتتالية مع Dorvane {n}: أتكلم فيكتب وينجز العمل. انضم إليّ:',
  "I'm using Dorvane: I talk, it types and gets the work done. Join me:":
    'أستخدم Dorvane: أتكلم فيكتب وينجز العمل. انضم إليّ:',
  'For X, LinkedIn and Facebook, paste the picture into the post: copy it first.':
    'في X وLinkedIn وFacebook، الصق الصورة في المنشور: انسخها أولًا.',
  'Copy picture': 'انسخ الصورة',
  'Save picture': 'احفظ الصورة',
  'Copy words and link': 'انسخ النص والرابط',
  'Copy words': 'انسخ النص',
  'Picture copied. Paste it into your post.': 'نُسخت الصورة. الصقها في منشورك.',
  'The picture could not be copied. Save it instead.': 'تعذّر نسخ الصورة. احفظها بدلًا من ذلك.',
  'Words and link copied.': 'نُسخ النص والرابط.',
};
