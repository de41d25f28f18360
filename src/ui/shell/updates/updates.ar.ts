// The update screens and the changelog page.

export default {
  'Dorvane will close and open again on its own in a few seconds.':
    'سيُغلق Dorvane ثم يفتح من تلقاء نفسه خلال ثوانٍ.',
  'Installing {version}': 'جارٍ تثبيت {version}',
  'Dorvane will close and reopen on its own. This takes a few seconds.':
    'سيُغلق Dorvane ثم يفتح من تلقاء نفسه. يستغرق ذلك ثوانيَ قليلة.',
  'The update could not be downloaded': 'تعذّر تنزيل التحديث',
  'It will try again on its own.': 'سيعيد المحاولة من تلقاء نفسه.',
  'Dorvane {version} is ready to install': 'Dorvane {version} جاهز للتثبيت',
  'It installs itself the next time Dorvane starts, or while you are away. Or do it now — it takes a few seconds and reopens Dorvane by itself.':
    'يُثبَّت من تلقاء نفسه حين يبدأ Dorvane في المرة القادمة أو في غيابك. أو ثبّته الآن: يستغرق ثوانيَ قليلة ثم يفتح Dorvane من جديد.',
  'Downloading Dorvane {version}': 'جارٍ تنزيل Dorvane {version}',
  'Carry on working — dictation and the agent keep running while this downloads.':
    'واصل عملك، فالإملاء والوكيل يعملان أثناء التنزيل.',
  'Updating…': 'جارٍ التحديث…',
  'Version {version} is in the Microsoft Store. Update it there, then open Dorvane again.':
    'الإصدار {version} متاح في Microsoft Store. حدّثه من هناك، ثم افتح Dorvane من جديد.',
  'Open the Microsoft Store': 'فتح Microsoft Store',
  'Version {version} is out. Download it from the website to keep using Dorvane.':
    'صدر الإصدار {version}. نزّله من الموقع لتواصل استخدام Dorvane.',
  'Download the new version': 'تنزيل الإصدار الجديد',
  'Version {version} is ready. It takes a few seconds, and everything stays where you left it.':
    'الإصدار {version} جاهز. يستغرق ثوانيَ قليلة، ويبقى كل شيء كما تركته.',
  'Update and restart': 'التحديث وإعادة التشغيل',
  "The download of version {version} didn't finish. Try again, or get it from the website.":
    'لم يكتمل تنزيل الإصدار {version}. حاول مجددًا، أو نزّله من الموقع.',
  "Version {version} couldn't be installed. Try again, or get it from the website.":
    'تعذّر تثبيت الإصدار {version}. حاول مجددًا، أو نزّله من الموقع.',
  "Version {version} is downloading. You can install it as soon as it's here.":
    'يجري تنزيل الإصدار {version}. يمكنك تثبيته فور وصوله.',
  "Version {version} is out. Dorvane works again as soon as it's installed.":
    'صدر الإصدار {version}. سيعود Dorvane إلى العمل فور تثبيته.',
  'Update now': 'حدّث الآن',
  "Updated to {version}. You're using the {line} Beta — thanks for helping us improve it.":
    'تم التحديث إلى {version}. أنت تستخدم النسخة التجريبية {line} — شكرًا لمساعدتك في تحسينها.',
  'Updated to {version}. Everything is where you left it.': 'تم التحديث إلى {version}. كل شيء كما تركته.',
  'The installer would not start.': 'تعذّر تشغيل برنامج التثبيت.',
  'Nothing is lost. Your dictionary, transcripts, meetings and settings stay exactly as they are — the update replaces the app, never your data. It is downloaded on this device and never leaves it.':
    'لن تفقد شيئًا. يبقى قاموسك ونصوصك واجتماعاتك وإعداداتك كما هي — فالتحديث يستبدل التطبيق ولا يمسّ بياناتك. يُنزَّل على هذا الجهاز ولا يغادره.',
  'Install and restart': 'التثبيت وإعادة التشغيل',
  "This version is older than Dorvane's servers support, so some things may stop working. Version {version} or newer fixes it, and everything you have stays.":
    'هذا الإصدار أقدم مما تدعمه خوادم Dorvane، وقد تتوقف بعض الميزات. يعالج ذلك الإصدار {version} أو أحدث، ويبقى كل ما لديك.',
  'Please update Dorvane': 'يُرجى تحديث Dorvane',
  'Updating Dorvane…': 'جارٍ تحديث Dorvane…',
  'Update Dorvane to continue': 'حدّث Dorvane للمتابعة',
  'Download from the website': 'التنزيل من الموقع',
  'Reading the changelog…': 'جارٍ قراءة سجل التغييرات…',
  'The changelog could not be read in this build. The release notes for the version you are running are still in Settings → Updates.':
    'تعذّرت قراءة سجل التغييرات في هذه النسخة. ما زالت ملاحظات إصدارك الحالي في الإعدادات ← التحديثات.',
  'This build did not ship a changelog.': 'لا تتضمن هذه النسخة سجل تغييرات.',
  'You are on this one': 'إصدارك الحالي',
  'No notes were written for this release.': 'لم تُكتب ملاحظات لهذا الإصدار.',
  'Nothing newer is available.': 'لا يوجد إصدار أحدث.',
  'Dorvane updates through the Microsoft Store. The Store is open.':
    'يُحدَّث Dorvane عبر Microsoft Store، وقد فُتح المتجر.',
  'The download page is open in your browser.': 'صفحة التنزيل مفتوحة في متصفحك.',
  'Every release of Dorvane, newest first, in the words they were written in.':
    'كل إصدارات Dorvane من الأحدث، بالإنجليزية كما كُتبت.',
  'You are running {version}, marked below.': 'إصدارك {version}، وهو محدد أدناه.',
  'You are running {version}.': 'إصدارك {version}.',
  'Read notes': 'عرض التغييرات',
  'Hide notes': 'إخفاء التغييرات',
  'The update could not be noted on this disk, so it waits.':
    'تعذّر تسجيل التحديث على هذا القرص، فهو في الانتظار.',
  'Dorvane updates through the Microsoft Store.': 'يُحدَّث Dorvane عبر Microsoft Store.',
  'Dorvane could not open {url}': 'تعذّر على Dorvane فتح {url}',
  'Installing updates by itself is not on {os} yet; Dorvane tells you when a new version is out and opens the download.':
    'تثبيت التحديثات تلقائيًا غير متاح على {os} بعد. يُعلمك Dorvane بصدور إصدار جديد ويفتح صفحة تنزيله.',
  'Still downloading {version} ({size}). The button comes back on its own — nothing is wrong, and you can carry on working.':
    'ما زال الإصدار {version} قيد التنزيل ({size}). سيعود الزر من تلقاء نفسه. لا توجد مشكلة، ويمكنك مواصلة عملك.',
  'The update could not be downloaded. It will try again on its own.':
    'تعذّر تنزيل التحديث. سيعيد Dorvane المحاولة من تلقاء نفسه.',
  'The update could not be copied. It will try again on its own.':
    'تعذّر نسخ التحديث. سيعيد Dorvane المحاولة من تلقاء نفسه.',
  'The update watcher would not start.': 'تعذّر بدء برنامج متابعة التحديث.',
};
