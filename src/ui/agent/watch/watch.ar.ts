// The Watch window, in Arabic.
export default {
  "Dorvane's browser": 'متصفح Dorvane',
  'No pages open.': 'لا صفحات مفتوحة.',
  'The pages are in a browser window on your screen. Anything you do there is what the job picks up from when you hand it back.':
    'الصفحات في نافذة متصفح على شاشتك. وما تفعله هناك هو ما ستكمل منه المهمة عندما تعيد المتصفح.',
  'You have it. Its window is open in front of you — hand it back when you are done.':
    'المتصفح معك، ونافذته مفتوحة أمامك. أعده عندما تنتهي.',
  'A job is working here, off your screen.': 'تعمل مهمة هنا، بعيدًا عن شاشتك.',
  'Not running. It starts when a job needs a web page.': 'لا يعمل الآن. يبدأ حين تحتاج مهمة إلى صفحة ويب.',
  'It could not be opened.': 'تعذّر فتحه.',
  'It could not be handed back.': 'تعذّرت إعادته.',
  'Take over': 'تولَّ المتصفح',
  'Hand back': 'أعد المتصفح',
  'Handing back…': 'جارٍ إعادته…',
  'Nothing to show.': 'لا شيء يُعرض.',
  'Waiting for a picture…': 'في انتظار الصورة…',
  'nobody right now': 'لا أحد الآن',
  'you (taken over)': 'أنت (المتصفح معك)',
};
