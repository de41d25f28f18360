// The Watch window, in Arabic.
export default {
  "Dorvane's browser": 'متصفح Dorvane',
  'No pages open.': 'لا صفحات مفتوحة.',
  'The pages are in a Chrome window on your screen. Anything you do there is what the job picks up from when you hand it back.':
    'الصفحات في نافذة Chrome على شاشتك. وما تفعله هناك هو ما ستكمل منه المهمة عندما تعيد المتصفح.',
};
