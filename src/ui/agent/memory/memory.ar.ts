// Arabic for the saved logins and the agent's memory.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'SAVED LOGINS': 'بيانات الدخول المحفوظة',
  'Sites the agent may sign into as you. It types the password and never sees it.':
    'مواقع يجوز للوكيل الدخول إليها باسمك. يكتب كلمة المرور ولا يراها أبدًا.',
  "It can't get past a passkey, a phone code or a CAPTCHA — it stops and tells you which.":
    'لا يستطيع تجاوز مفتاح المرور ولا رمز الهاتف ولا اختبار CAPTCHA، بل يتوقف ويخبرك أيها اعترضه.',
  'This machine cannot encrypt saved passwords right now, so nothing has been saved. Unlock your keyring (GNOME Keyring or KWallet), then reopen Dorvane.':
    'لا يستطيع هذا الجهاز تشفير كلمات المرور المحفوظة الآن، فلم يُحفظ شيء. افتح قفل حلقة المفاتيح (GNOME Keyring أو KWallet) ثم أعد فتح Dorvane.',
  'Website — https://example.com': 'الموقع — ‎https://example.com',
  'What you call it (optional)': 'الاسم الذي تطلقه عليه (اختياري)',
  'Email or username': 'البريد أو اسم المستخدم',
  'Save login': 'حفظ بيانات الدخول',
  'WHAT IT REMEMBERS ABOUT YOU': 'ما يتذكره عنك',
  'Import from ChatGPT, Claude and Gemini': 'الاستيراد من ChatGPT وClaude وGemini',
  'The agent asks each, in your browser, what it knows about you, and keeps the answers.':
    'يسأل الوكيل كلًا منها، في متصفحك، عما يعرفه عنك، ويحتفظ بالإجابات.',
  'Importing…': 'جارٍ الاستيراد…',
  'Tell it something it should always know': 'أخبره بشيء ينبغي أن يعرفه دائمًا',
  'That was not remembered. Passwords, keys and payment details are never written down.':
    'لم يُحفظ هذا. لا تُكتب كلمات المرور والمفاتيح وبيانات الدفع أبدًا.',
  "Nothing here. It adds what it learns, and only uses what's relevant to what you ask.":
    'لا شيء هنا. يضيف هنا ما يتعلمه، ولا يستخدم إلا ما يتصل بما تطلبه.',
  'Dorvane keeps your personal life and each business apart, and picks the right one for each task by itself.':
    'يفصل Dorvane بين حياتك الشخصية وكل عمل من أعمالك، ويختار المناسب لكل مهمة بنفسه.',
  'Your lives in memory': 'جوانب حياتك في الذاكرة',
  Personal: 'شخصي',
  Shared: 'مشترك',
  Learned: 'تعلّمه',
  'Move to': 'نقل إلى',
  'Forget this': 'نسيان هذا',
  'Correct this': 'تصحيح هذا',
  'What it should remember': 'ما ينبغي أن يتذكره',
  'Noticed, and not used yet': 'ما لاحظه ولم يستخدمه بعد',
  'Dorvane noticed this. It uses only what you keep.': 'لاحظ Dorvane هذا. ولا يستخدم إلا ما تُبقيه.',
  Keep: 'إبقاء',
  Forgot: 'نُسي',
  "It can't get past Windows Hello, a passkey, a phone code or a CAPTCHA — it stops and tells you which.":
    'لا يستطيع تجاوز Windows Hello ولا مفتاح المرور ولا رمز الهاتف ولا اختبار CAPTCHA، بل يتوقف ويخبرك أيها اعترضه.',
  'This machine cannot encrypt saved passwords right now, so nothing has been saved. Sign out of Windows and back in, then reopen Dorvane.':
    'لا يستطيع هذا الجهاز تشفير كلمات المرور المحفوظة الآن، فلم يُحفظ شيء. سجّل الخروج من Windows ثم ادخل مجددًا، وأعد فتح Dorvane.',
  'never used': 'لم تُستخدم بعد',
  'last used {date}': 'آخر استخدام {date}',
} satisfies ArabicRows;
