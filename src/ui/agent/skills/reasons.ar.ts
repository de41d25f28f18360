// Why a skill could not be read or saved, in Arabic.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  // What was written
  'It needs a title: a “# Title” line at the top, or a title in its header.':
    'تحتاج إلى عنوان: سطر «# العنوان» في أولها، أو عنوان في رأسها.',
  'It has a title but no steps.': 'فيها عنوان بلا خطوات.',
  'Give it a title.': 'أعطها عنوانًا.',
  'Write the steps.': 'اكتب الخطوات.',
  'The steps are too short: write at least {n} characters.': 'الخطوات قصيرة جدًا. اكتب {n} حرفًا على الأقل.',

  // A file or a package
  'That file is too big for a skill (the limit is {mb} MB).':
    'هذا الملف أكبر من أن يكون مهارة (الحد {mb} ميجابايت).',
  'There is nothing in it.': 'لا شيء فيه.',
  'That is not a plain text file.': 'هذا ليس ملفًا نصيًا عاديًا.',
  'That is a web page, not a skill. Link to the raw .md file instead.':
    'هذه صفحة ويب وليست مهارة. استخدم رابط ملف ‎.md نفسه.',
  'That is too big for a skill (the limit is {mb} MB).': 'هذا أكبر من أن يكون مهارة (الحد {mb} ميجابايت).',
  'That package has no SKILL.md in it.': 'لا يوجد ملف SKILL.md في هذه الحزمة.',
  'Its SKILL.md is not plain text.': 'ملف SKILL.md فيها ليس نصًا عاديًا.',
  'That is not a .skill package (not a zip file).': 'هذه ليست حزمة ‎.skill (ليست ملف zip).',
  'That package is damaged.': 'هذه الحزمة تالفة.',
  'That package has too many files ({n}).': 'في هذه الحزمة ملفات أكثر من اللازم ({n}).',
  'That package is too big (the limit is 10 MB).': 'هذه الحزمة كبيرة جدًا (الحد 10 ميجابايت).',
  'That package is password-protected.': 'هذه الحزمة محمية بكلمة مرور.',
  'That package unpacks to too much.': 'محتوى هذه الحزمة كبير جدًا بعد فك ضغطها.',

  // A link
  'That is not a web address.': 'هذا ليس عنوان ويب.',
  'Only https:// addresses can be imported.': 'لا يمكن الاستيراد إلا من عناوين https://.',
  'That address did not answer.': 'لم يردّ هذا العنوان.',
  'That address answered {status}.': 'ردّ هذا العنوان بالرمز {status}.',
  'That address is not a plain text file.': 'ليس في هذا العنوان ملف نصي عادي.',
  'That address is a web page, not a skill file. Link to the file itself instead.':
    'هذا عنوان صفحة ويب وليس ملف مهارة. استخدم رابط الملف نفسه.',
  'That address is a web page, not a skill file. Link to the raw .md file instead.':
    'هذا عنوان صفحة ويب وليس ملف مهارة. استخدم رابط ملف ‎.md نفسه.',

  // Saving
  'That is not a skill id.': 'هذا ليس معرّف مهارة.',
  'Only a learned skill can be updated, and only by the learning.': 'لا تُحدَّث إلا مهارة مُتعلَّمة، وبالتعلّم وحده.',
  'This is not saved in Incognito.': 'لا يُحفظ هذا في الوضع الخفي.',
  'That is as many skills as this computer keeps.': 'بلغت أقصى عدد من المهارات يحفظه هذا الكمبيوتر.',
  'This computer cannot store skills securely right now, so nothing was saved.':
    'لا يستطيع هذا الكمبيوتر حفظ المهارات بأمان الآن، فلم يُحفظ شيء.',
  'The skill could not be saved on this computer.': 'تعذّر حفظ المهارة على هذا الكمبيوتر.',
} satisfies ArabicRows;
