// The Dictionary page.

export default {
  'Everything Dorvane knows about how you spell your own world. It learns from what you dictate, and anything you fix by hand becomes permanent.':
    'كل ما يعرفه Dorvane عن طريقتك في كتابة أسمائك ومصطلحاتك. يتعلّم مما تمليه، وكل ما تصحّحه بيدك يصبح دائمًا.',
  'Add a term': 'أضف مصطلحًا',
  'Fix automatically after': 'صحّح تلقائيًا بعد',
  'What the app taught itself': 'ما تعلّمه التطبيق بنفسه',
  'Anything you typed, imported or corrected by hand is kept': 'يبقى كل ما كتبته أو استوردته أو صحّحته بيدك',
  'Noticed while you were talking': 'لوحظ أثناء كلامك',
  to: 'إلى',
  'Always fix this': 'صحّح هذا دائمًا',
  'Never fix this': 'لا تصحّح هذا أبدًا',
  'Remember this term': 'تذكّر هذا المصطلح',
  'Not a term': 'ليس مصطلحًا',
  'About you': 'عنك',
  'Names, domains and people you say every day. These are pinned — they are fixed the first time they are misheard. Your name is also the one on the greeting.':
    'الأسماء والنطاقات والأشخاص الذين تذكرهم كل يوم. هذه مثبّتة، فتُصحَّح من أول مرة تُسمع فيها خطأً. واسمك هو الذي يظهر في التحية أيضًا.',
  'Search terms': 'ابحث في المصطلحات',
  'Nothing here yet. Fill in “About you” above, or just talk — terms you repeat get picked up on their own.':
    'لا شيء هنا بعد. املأ «عنك» في الأعلى، أو تكلّم فحسب، فالمصطلحات التي تكرّرها تُلتقط تلقائيًا.',
  Rename: 'إعادة تسمية',
  'Forget this term': 'انسَ هذا المصطلح',
  'This is not the same word': 'هذه ليست الكلمة نفسها',
  '+ misspelling to catch': '+ خطأ إملائي لالتقاطه',
  'Teach a fix:': 'علّمه تصحيحًا:',
  'what it hears': 'ما يسمعه',
  becomes: 'يصبح',
  'what you mean': 'ما تقصده',
  'Always fixed': 'يُصحَّح دائمًا',
  'from your edit': 'من تعديلك',
  'Stop fixing this': 'توقّف عن تصحيح هذا',
  'Try it': 'جرّبه',
  'Paste something it got wrong and see what the dictionary would do with it.':
    'الصق نصًا أخطأ فيه لترى ما سيفعله القاموس به.',
  Check: 'تحقّق',
  'Nothing to fix here.': 'لا شيء يحتاج إلى تصحيح هنا.',
};
