// Arabic for the Wallet page and its forms.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  // The page
  'Your logins, cards and keys, encrypted on this computer.':
    'بيانات دخولك وبطاقاتك ومفاتيحك، مشفّرة على هذا الجهاز.',
  'Add to wallet': 'أضف إلى المحفظة',
  'Opening the wallet…': 'جارٍ فتح المحفظة…',
  'Your wallet is empty': 'محفظتك فارغة',
  'Add a login, a card or a secret key. It stays encrypted on this computer and never reaches the AI.':
    'أضف بيانات دخول أو بطاقة أو مفتاحًا سريًا. تبقى مشفّرة على هذا الجهاز ولا تصل إلى الذكاء الاصطناعي.',
  Default: 'الافتراضي',
  'Any site': 'أي موقع',
  'Not shared': 'غير مُشارَك',
  '{name} — {what}. Open.': '{name} — {what}. افتح.',

  // Its health
  'Wallet IPC is unavailable. Restart Dorvane and try again.':
    'تعذّر الاتصال بالمحفظة. أعد تشغيل Dorvane وحاول مرة أخرى.',
  'Reset wallet': 'إعادة ضبط المحفظة',
  'Wallet reset failed. Check the wallet folder permissions and try again.':
    'فشلت إعادة ضبط المحفظة. تحقّق من أذونات مجلدها وحاول مرة أخرى.',
  'Reset the wallet on this computer? This permanently deletes every saved login, payment method, secret key, and identity from this device.':
    'هل تريد إعادة ضبط المحفظة على هذا الجهاز؟ ستُحذف نهائيًا كل بيانات الدخول ووسائل الدفع والمفاتيح السرية والهويات المحفوظة.',
  'Windows encryption is not available right now, so the wallet cannot save anything. Nothing is ever stored unencrypted. Sign in to Windows normally and open this page again.':
    'تشفير Windows غير متاح الآن، فلا تستطيع المحفظة حفظ أي شيء. لا يُخزَّن شيء دون تشفير أبدًا. سجّل الدخول إلى Windows كالمعتاد ثم افتح هذه الصفحة مجددًا.',
  'Encryption is not available right now, so the wallet cannot save anything. Nothing is ever stored unencrypted. Unlock your keyring (GNOME Keyring or KWallet) and open this page again.':
    'التشفير غير متاح الآن، فلا تستطيع المحفظة حفظ أي شيء. لا يُخزَّن شيء دون تشفير أبدًا. افتح قفل حلقة المفاتيح (GNOME Keyring أو KWallet) ثم افتح هذه الصفحة مجددًا.',
  'Encryption is unavailable for this app session. Unlock your keyring (GNOME Keyring or KWallet) and restart Dorvane.':
    'التشفير غير متاح في هذه الجلسة. افتح قفل حلقة المفاتيح (GNOME Keyring أو KWallet) وأعد تشغيل Dorvane.',
  'The wallet file exists but could not be decrypted. Check that you are using the same account that saved it.':
    'ملف المحفظة موجود لكن تعذّر فك تشفيره. تأكد أنك تستخدم الحساب نفسه الذي حفظه.',
  'The wallet file is damaged or uses an unsupported format. Reset wallet will remove it after confirmation.':
    'ملف المحفظة تالف أو بصيغة غير مدعومة. «إعادة ضبط المحفظة» تحذفه بعد التأكيد.',
  'Windows encryption is unavailable for this app session. Sign in to your Windows account and restart Dorvane.':
    'تشفير Windows غير متاح في هذه الجلسة. سجّل الدخول إلى حسابك في Windows وأعد تشغيل Dorvane.',
  'The wallet file exists but Windows could not decrypt it. Check that you are using the same Windows account that saved it.':
    'ملف المحفظة موجود لكن Windows لم يستطع فك تشفيره. تأكد أنك تستخدم حساب Windows نفسه الذي حفظه.',
  'Dorvane cannot read the wallet file. Check file and folder permissions, then retry.':
    'لا يستطيع Dorvane قراءة ملف المحفظة. تحقّق من أذونات الملف والمجلد ثم أعد المحاولة.',

  // Kinds
  Accounts: 'الحسابات',
  'Your logins for these sites.': 'بيانات دخولك إلى هذه المواقع.',
  'Email or username, and a password.': 'بريد إلكتروني أو اسم مستخدم، وكلمة مرور.',
  Payment: 'وسيلة دفع',
  Payments: 'وسائل الدفع',
  'A card. The number stays here.': 'بطاقة. يبقى رقمها هنا.',
  'The numbers and the security codes stay here.': 'تبقى الأرقام ورموز الأمان هنا.',
  'Developer keys': 'مفاتيح المطوّرين',
  'The key to a service.': 'مفتاح لخدمة.',
  'Keys that nothing else can read.': 'مفاتيح لا يقرؤها شيء آخر.',
  Identity: 'الهوية',
  'Phone / identity': 'هاتف / هوية',
  'A phone number or a document.': 'رقم هاتف أو وثيقة.',
  'Your phone numbers and documents.': 'أرقام هواتفك ووثائقك.',

  // Fields
  'Username or email': 'اسم المستخدم أو البريد الإلكتروني',
  Username: 'اسم المستخدم',
  Email: 'البريد الإلكتروني',
  Password: 'كلمة المرور',
  PIN: 'الرقم السري',
  'Phone number': 'رقم الهاتف',
  'Card number': 'رقم البطاقة',
  'Name on card': 'الاسم على البطاقة',
  Expiry: 'تاريخ الانتهاء',
  'Security code': 'رمز الأمان',
  'Billing address': 'عنوان الفوترة',
  'Secret key': 'مفتاح سري',
  'Key or secret': 'المفتاح أو السر',
  Secret: 'السر',
  'Service key': 'مفتاح الخدمة',
  'Access key': 'مفتاح الوصول',
  'Renewal key': 'مفتاح التجديد',
  'Private key': 'المفتاح الخاص',
  'Verification code': 'رمز التحقق',
  'Recovery code': 'رمز الاسترداد',
  'Security answer': 'إجابة سؤال الأمان',
  Address: 'العنوان',
  'Passport number': 'رقم جواز السفر',
  'Government ID': 'رقم الهوية',
  Optional: 'اختياري',
  'As printed': 'كما هو مطبوع',
  secret: 'سري',
  'Never leaves this computer. Not shown again.': 'لا تغادر هذا الجهاز، ولن تُعرض مرة أخرى.',
  'Kept encrypted on this computer.': 'محفوظ مشفّرًا على هذا الجهاز.',

  // Forms
  'What would you like to keep?': 'ما الذي تريد حفظه؟',
  'New {type}': 'عنصر جديد: {type}',
  'Saved on this computer, encrypted, and never sent to the AI.':
    'يُحفظ مشفّرًا على هذا الجهاز، ولا يُرسل إلى الذكاء الاصطناعي أبدًا.',
  Name: 'الاسم',
  'e.g. Airbnb personal': 'مثل: Airbnb الشخصي',
  'What you will call it. Dorvane shows you this name, never the values.':
    'الاسم الذي تعرفه به. يعرض لك Dorvane هذا الاسم، لا القيم.',
  Website: 'الموقع',
  'The site that this is for. It is good for that site and its subdomains alone.':
    'الموقع الذي يخصّه هذا. لا يصلح إلا له ولنطاقاته الفرعية.',
  'Show what you typed': 'أظهر ما كتبته',
  'Hide what you typed': 'أخفِ ما كتبته',
  'Ask me before every use': 'اسألني قبل كل استخدام',
  'Recommended for anything tied to a payment method or an account you care about.':
    'يُنصح به لكل ما يرتبط بوسيلة دفع أو بحساب يهمّك.',
  'Make this my default': 'اجعله خياري الافتراضي',
  'The one you use most of its kind.': 'أكثر ما تستخدمه من نوعه.',
  'What you type here is encrypted with your Windows account and stored on this computer. It is never included in anything sent to the AI.':
    'ما تكتبه هنا يُشفَّر بحسابك في Windows ويُخزَّن على هذا الجهاز. لا يدخل في أي شيء يُرسل إلى الذكاء الاصطناعي.',
  'What you type here is encrypted for your account on this computer, and stored here. It is never included in anything sent to the AI.':
    'ما تكتبه هنا يُشفَّر لحسابك على هذا الجهاز ويُخزَّن عليه. لا يدخل في أي شيء يُرسل إلى الذكاء الاصطناعي.',
  'Save securely': 'احفظ بأمان',
  'Edit {name}': 'تعديل {name}',
  'Saved values stay hidden. Leave a field blank to keep it, or enter a replacement.':
    'تبقى القيم المحفوظة مخفية. اترك الحقل فارغًا لتبقى قيمته، أو اكتب بديلًا لها.',
  'Save changes': 'حفظ التغييرات',
  'This wallet item no longer exists. Refresh and try again.':
    'لم يعد هذا العنصر موجودًا. حدّث الصفحة وحاول مرة أخرى.',
  'Could not update this wallet item. Check the wallet folder permissions and try again.':
    'تعذّر تحديث هذا العنصر. تحقّق من أذونات مجلد المحفظة وحاول مرة أخرى.',

  // An item's detail
  Expires: 'تنتهي في',
  Security: 'الأمان',
  'Stored on this computer': 'مخزَّن على هذا الجهاز',
  'Encrypted, unlocked only by your Windows account': 'مشفّر، ولا يفتحه إلا حسابك في Windows',
  'Encrypted, unlocked only by your account on this computer': 'مشفّر، ولا يفتحه إلا حسابك على هذا الجهاز',
  'The vault could not be protected — treat this computer as the only lock':
    'تعذّرت حماية الخزنة، فاعتبر هذا الجهاز هو القفل الوحيد',
  'Windows could not protect the vault — treat this computer as the only lock':
    'لم يستطع Windows حماية الخزنة، فاعتبر هذا الجهاز هو القفل الوحيد',
  'Never sent to the AI, the server, or any log': 'لا يُرسل إلى الذكاء الاصطناعي ولا الخادم ولا أي سجل',
  'Authorized use': 'الاستخدام المسموح',
  'What it is for': 'الغرض منه',
  Sites: 'المواقع',
  'Ask every time': 'اسأل في كل مرة',
  'Dorvane cannot use this anywhere else. A site cannot ask for it, and the agent cannot read it to pass it on.':
    'لا يستطيع Dorvane استخدامه في أي مكان آخر. لا يمكن لموقع أن يطلبه، ولا للوكيل أن يقرأه لينقله.',
  Activity: 'النشاط',
  'Times used': 'مرات الاستخدام',
  'Last used': 'آخر استخدام',
  '{action} on {site}': '{action} على {site}',
  'Blocked — {reason}': 'مُنع — {reason}',
  'Reading the log…': 'جارٍ قراءة السجل…',
  'The log could not be read.': 'تعذّرت قراءة السجل.',
  'Nothing yet. Uses appear here — never the values, only where and when.':
    'لا شيء بعد. تظهر الاستخدامات هنا: أين ومتى فقط، لا القيم.',
  'Make default': 'اجعله الافتراضي',
  'Remove {name}?': 'هل تريد إزالة {name}؟',
  'The stored values are erased from this computer, and cannot be brought back.':
    'ستُمحى القيم المخزّنة من هذا الجهاز، ولا يمكن استعادتها.',
  "The wallet only keeps what you add: the agent doesn't pay or sign in with it. It signs in with the logins saved in Settings → Agent.":
    'تكتفي المحفظة بحفظ ما تضيفه، ولا يدفع الوكيل بها ولا يسجّل الدخول. يسجّل الدخول بالبيانات المحفوظة في الإعدادات ← الوكيل.',
  Checkout: 'الدفع',
  'Service call': 'طلب إلى خدمة',
  'Form filling': 'تعبئة النماذج',
  Verification: 'التحقق',
  Card: 'بطاقة',
  'Username and password': 'اسم المستخدم وكلمة المرور',
  'Key held on this device': 'المفتاح محفوظ على هذا الجهاز',
  'Held on this device': 'محفوظ على هذا الجهاز',
  'Browser login': 'تسجيل الدخول في المتصفح',
  'Service access': 'الوصول إلى خدمة',
} satisfies ArabicRows;
