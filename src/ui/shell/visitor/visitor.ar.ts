export default {
  'Dorvane has ended': 'توقف Dorvane',
  'Nothing on this page works any more. To go on, start Dorvane again with “npm start” in its folder, and open the address that it prints.':
    'لم يعد شيء في هذه الصفحة يعمل. للمتابعة شغّل Dorvane من جديد بالأمر «npm start» في مجلده، وافتح العنوان الذي يطبعه.',
  'Dorvane is open in another tab': 'Dorvane مفتوح في تبويب آخر',
  'This page does not follow it any more.': 'لم تعد هذه الصفحة تتابعه.',
  'This address is that of an earlier start': 'هذا العنوان من تشغيل سابق',
  'Dorvane prints a new one whenever it starts. Open the one that stands in its terminal now.':
    'يطبع Dorvane عنوانًا جديدًا كلما بدأ. افتح العنوان الظاهر الآن في نافذته الطرفية.',
  'Use it here': 'استخدمه هنا',
};
