// What a run cannot work with at the moment, and why, in Arabic.
export default {
  'The browser (its helper is how pages are read and clicked)': 'المتصفح (بمساعده تُقرأ الصفحات ويُنقر فيها)',
  'Windows applications (named controls, app launching, media keys)':
    'تطبيقات Windows (عناصر التحكم، وفتح التطبيقات، ومفاتيح الوسائط)',
  'Desktop applications (named controls, app launching, media keys)':
    'تطبيقات سطح المكتب (عناصر التحكم، وفتح التطبيقات، ومفاتيح الوسائط)',
  'Pointer and keyboard (the fallback for apps that publish no controls)':
    'المؤشر ولوحة المفاتيح (للتطبيقات التي لا تعرض عناصر تحكمها)',
  'Files on this machine': 'الملفات على هذا الجهاز',

  'the extension is not paired, so every browser tool will fail':
    'الإضافة غير مقترنة، فلن تعمل أي أداة من أدوات المتصفح',
  'its helper is paired but has not reconnected; opening the browser brings it back':
    'مساعده مقترن لكنه لم يتصل من جديد، وفتح المتصفح يعيده',
  'Windows reported no foreground window, so there is nothing to read controls from yet':
    'لم يذكر Windows نافذة في المقدمة، فلا شيء تُقرأ عناصره بعد',
  'the input layer did not load, so nothing can be clicked or typed by coordinate':
    'لم تُحمَّل طبقة الإدخال، فلا يمكن النقر أو الكتابة بالإحداثيات',
  'Reading and pressing the controls inside desktop apps is not on {os} yet; the agent works in the browser and with the pointer instead.':
    'قراءة عناصر التحكم في تطبيقات سطح المكتب والضغط عليها غير متاحة على {os} بعد، ويعمل الوكيل في المتصفح وبالمؤشر بدلًا من ذلك.',
  'did not answer within {n} ms': 'لم يردّ خلال {n} ملي ثانية',
  'not available on this machine': 'غير متاح على هذا الجهاز',
};
