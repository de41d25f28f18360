// Signing in, with the errors that the main process sends for it.

export default {
  'Dorvane could not load your account. Close and reopen the app, or try again.':
    'تعذّر على Dorvane تحميل حسابك. أغلق التطبيق وافتحه من جديد، أو حاول مجددًا.',
  'Dorvane could not open your browser. Try again.': 'تعذّر على Dorvane فتح متصفحك. حاول مجددًا.',
  'Dorvane could not reach its server. Check your connection and try again.':
    'تعذّر على Dorvane الوصول إلى خادمه. تحقق من اتصالك وحاول مجددًا.',
  'Almost there.': 'بقيت خطوة واحدة.',
  'Signing you in…': 'جارٍ تسجيل دخولك…',
  'Signed in as {email}.': 'سجّلت الدخول بالحساب {email}.',
  'Sign in to start.': 'سجّل الدخول لتبدأ.',
  'Finishing sign-in…': 'جارٍ إتمام تسجيل الدخول…',
  'Your browser handed it back. One moment.': 'وصل الرد من متصفحك. لحظة واحدة.',
  'Continue with Google': 'المتابعة باستخدام Google',
  'Sign in with Google': 'تسجيل الدخول باستخدام Google',
  'Coming soon': 'قريبًا',
  'Sign in with Apple': 'تسجيل الدخول باستخدام Apple',
  'Pick your Apple account in the tab that just opened. This window moves on by itself.':
    'اختر حساب Apple في التبويب الذي فُتح للتو. ستتابع هذه النافذة من تلقاء نفسها.',
  'Pick your Google account in the tab that just opened. This window moves on by itself.':
    'اختر حساب Google في التبويب الذي فُتح للتو. ستتابع هذه النافذة من تلقاء نفسها.',
  'Continue in your browser': 'تابع في متصفحك',
  'Still waiting for your browser. If you finished there, this window moves on within a few seconds. If the tab closed or nothing opened, open it again.':
    'ما زلنا ننتظر متصفحك. إن كنت قد انتهيت هناك فستتابع هذه النافذة خلال ثوانٍ. وإن أُغلق التبويب أو لم يُفتح شيء، فافتحه من جديد.',
  'Open the tab again': 'افتح التبويب من جديد',
  Terms: 'الشروط',
  'Privacy Policy': 'سياسة الخصوصية',
  "By signing in, you agree to Dorvane's {terms} and {privacy}.":
    'بتسجيل دخولك إلى Dorvane فإنك توافق على {terms} و{privacy}.',
  'The sign-in timed out. Press Sign in with Google to try again.':
    'انتهت مهلة تسجيل الدخول. اضغط «تسجيل الدخول باستخدام Google» لتحاول مجددًا.',
  'That sign-in link has already been used. Press Sign in with Google again.':
    'سبق استخدام رابط الدخول هذا. اضغط «تسجيل الدخول باستخدام Google» من جديد.',
  'That sign-in could not be completed. Press Sign in with Google again.':
    'تعذّر إتمام تسجيل الدخول. اضغط «تسجيل الدخول باستخدام Google» من جديد.',
  'The sign-in timed out. Try again.': 'انتهت مهلة تسجيل الدخول. حاول مجددًا.',
  'That sign-in link has already been used. Sign in again.':
    'سبق استخدام رابط الدخول هذا. سجّل الدخول من جديد.',
  'That sign-in could not be completed. Try again.': 'تعذّر إتمام تسجيل الدخول. حاول مجددًا.',
  "Dorvane's server took too long to answer. Check your connection and try again.":
    'تأخر خادم Dorvane في الرد. تحقق من اتصالك وحاول مجددًا.',
  'Sign in first.': 'سجّل الدخول أولًا.',
  'That could not be saved.': 'تعذّر حفظ ذلك.',
  'Your account is made and kept on this computer, with one click.':
    'يُنشأ حسابك ويبقى على هذا الكمبيوتر، بنقرة واحدة.',
  'Sign in on this computer': 'تسجيل الدخول على هذا الكمبيوتر',
};
