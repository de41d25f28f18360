// Arabic for the voice settings.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Dictation languages': 'لغات الإملاء',
  'Up to {n}. One is the most accurate; each one you add is another it may guess on a short recording.':
    'حتى {n} لغات. اللغة الواحدة هي الأدق، وكل لغة تضيفها احتمال آخر قد يخمّنه في التسجيل القصير.',
  'Detect the language instead': 'اكتشاف اللغة تلقائيًا',
  'Off is more accurate on short recordings. Turn it on if you sometimes speak another language.':
    'الإيقاف أدق في التسجيلات القصيرة. فعّله إن كنت تتحدث لغة أخرى أحيانًا.',
  'Picks between the ones you turned on': 'يختار من اللغات التي فعّلتها',
  "With more than one language on, each recording is matched to one of these — never to a language you didn't pick.":
    'عند تفعيل أكثر من لغة يُطابَق كل تسجيل مع إحداها، لا مع لغة لم تخترها.',
  'Not finished yet': 'لم يكتمل بعد',
  'Clean-up knows English best, and how well each language is heard is still being checked.':
    'يتقن التنقيح الإنجليزية أكثر من غيرها، وما زالت جودة سماع كل لغة قيد المراجعة.',
  'Spoken translation': 'الترجمة بالصوت',
  'End with “translate this to French” to translate instead of typing. Off at first, because one mis-heard word can trigger it.':
    'اختم بعبارة «ترجم هذا إلى الفرنسية» ليترجم بدل أن يكتب. متوقفة في الأصل، لأن كلمة واحدة تُسمع خطأً قد تشغّلها.',
  First: 'الأولى',
  'Your only language — turn another on before removing this.': 'لغتك الوحيدة. فعّل غيرها قبل إزالتها.',
  '{n} languages already on. Turn one off to add this.': 'لديك {n} لغات مفعّلة. أوقف واحدة لتضيف هذه.',
  'When there is no connection': 'حين ينقطع الاتصال',
  'Offline dictation quality': 'جودة الإملاء دون اتصال',
  "Dictation goes through Dorvane's servers. With no connection, it is transcribed on this computer instead, so it still works offline, and it goes back to the servers by itself when the connection returns. One offline version is downloaded by itself, and any other when you press Download.":
    'يمر الإملاء عبر خوادم Dorvane. وعند انقطاع الاتصال يُحوَّل إلى نص على هذا الكمبيوتر فيستمر في العمل، ثم يعود إلى الخوادم وحده حين يعود الاتصال. تُنزَّل نسخة محلية واحدة تلقائيًا، وغيرها حين تضغط «تنزيل».',
  'Carry on working while this downloads — dictation goes to the cloud as usual until it finishes.':
    'واصل عملك أثناء التنزيل، فالإملاء يذهب إلى السحابة كالمعتاد حتى ينتهي.',
  'Without a connection, or without a speech provider, dictation is transcribed on this computer. One offline version is downloaded by itself, and any other when you press Download.':
    'دون اتصال، أو دون مزوّد للكلام، يُحوَّل الإملاء إلى نص على هذا الكمبيوتر. تُنزَّل نسخة محلية واحدة تلقائيًا، وغيرها حين تضغط «تنزيل».',
  'Carry on working while this downloads.': 'واصل عملك أثناء التنزيل.',
  '{name} is ready. Dictation keeps working with no connection.':
    'النموذج {name} جاهز. يستمر الإملاء دون اتصال.',
  Chosen: 'المختار',
  'Starting the download…': 'جارٍ بدء التنزيل…',
  'A tone when it starts listening, one when it stops, and a low one when something needs doing again.':
    'نغمة حين يبدأ الاستماع، وأخرى حين يتوقف، وثالثة منخفضة حين يلزم إعادة شيء.',
  'WHILE YOU TALK': 'أثناء كلامك',
  Play: 'تشغيل',
  Volume: 'مستوى الصوت',
  'Half-way is the level the tones were made at.': 'المنتصف هو المستوى الذي صُممت عليه النغمات.',
  'Sound volume': 'مستوى صوت النغمات',
  'Sound with reminders': 'صوت مع التذكيرات',
  'Quieten the machine while talking': 'إسكات الجهاز أثناء الكلام',
  "Pauses what's playing while the microphone is open, then carries on where it was.":
    'يوقف ما يعمل مؤقتًا ما دام الميكروفون مفتوحًا، ثم يكمله من حيث توقف.',
  'Pauses nothing: “How quiet” is set to “Leave it alone”.':
    'لا يوقف شيئًا، لأن «درجة الإسكات» مضبوطة على «اتركه كما هو».',
  'How quiet': 'درجة الإسكات',
  'Pause and mute also silences games, calls and chimes. The volume comes back when you stop.':
    'الإيقاف مع الكتم يُسكت أيضًا الألعاب والمكالمات والتنبيهات، ويعود الصوت حين تتوقف.',
  'Pause playback': 'إيقاف مؤقت',
  'Pause and mute': 'إيقاف مع كتم',
  'Leave it alone': 'اتركه كما هو',
  'WHAT YOU SPEAK': 'ما تتحدثه',
  'HOW IT LISTENS': 'كيف يستمع',
  'Transcribe while I talk': 'التحويل إلى نص أثناء الكلام',
  'Long dictations are transcribed in pieces as you speak, so only the last few seconds are left when you stop.':
    'يُحوَّل الإملاء الطويل إلى نص على أجزاء وأنت تتكلم، فلا يبقى حين تتوقف إلا الثواني الأخيرة.',
  'Auto-stop after silence': 'التوقف التلقائي بعد الصمت',
  'When you call the agent by “Hey Dorvane” or a button, this much quiet ends what you say.':
    'إن ناديت الوكيل بعبارة «Hey Dorvane» أو بزر، فهذا القدر من الصمت ينهي كلامك.',
  Best: 'الأفضل',
  Standard: 'القياسي',
  Small: 'الصغير',
  Large: 'الكبير',
  'Pausing and controlling what is playing is not on {os} yet.':
    'إيقاف ما يعمل والتحكم فيه غير متاح على {os} بعد.',
  Spanish: 'الإسبانية',
  French: 'الفرنسية',
  German: 'الألمانية',
  Chinese: 'الصينية',
  Japanese: 'اليابانية',
  Hindi: 'الهندية',
  '{language} dictation': 'الإملاء باللغة {language}',
  Download: 'تنزيل',
  'On this computer': 'على هذا الكمبيوتر',
  'Modern Standard Arabic is transcribed well. Dialects — Egyptian, Levantine, Gulf, and Darija especially — are much weaker, and Darija mixes French and Spanish in ways no single language setting covers. Arabic has no capital letters, so none are corrected.':
    'العربية الفصحى تُكتب جيدًا. أما اللهجات، المصرية والشامية والخليجية والدارجة المغاربية خصوصًا، فأضعف كثيرًا، والدارجة تمزج الفرنسية والإسبانية بما لا يغطيه اختيار لغة واحدة.',
  'Compound words are written down, but their spelling is not checked yet.':
    'تُكتب الكلمات المركّبة، لكن إملاءها لا يُراجع بعد.',
  'Written without spaces, so single words are not corrected. Punctuation marks are as wide as the characters.':
    'تُكتب بلا مسافات، فلا تُصحَّح كلماتها المفردة. وعلامات الترقيم فيها بعرض الحروف.',
  'Real Hindi speech mixes a lot of English. Enable English alongside it rather than on its own.':
    'الكلام الهندي اليومي يمزج كثيرًا من الإنجليزية. فعّل الإنجليزية معها بدل أن تكون وحدها.',
  'The most accurate, and by far the best in Arabic and other languages. About 1GB, and needs about 2GB of memory while in use.':
    'الأدق، والأفضل بفارق كبير في العربية واللغات الأخرى. نحو جيجابايت، ويحتاج إلى نحو 2 جيجابايت من الذاكرة أثناء الاستخدام.',
  '76MB, and about twelve times faster than real time on a laptop CPU. Used while Best is downloading, and on computers short of space or memory.':
    '76 ميجابايت، وأسرع من الكلام نحو اثنتي عشرة مرة على كمبيوتر محمول. يُستخدم ريثما يُنزَّل «الأفضل»، وعلى الأجهزة التي تقل فيها المساحة أو الذاكرة.',
  '42MB. Same speed as Standard here, noticeably less accurate. For machines short of memory.':
    '42 ميجابايت. بسرعة «القياسي»، لكنه أقل دقة بوضوح. للأجهزة محدودة الذاكرة.',
  '240MB and three times slower. More accurate on hard audio, and a real download.':
    '240 ميجابايت وأبطأ ثلاث مرات. أدق في التسجيلات الصعبة، وتنزيله كبير.',
  'The download would not start.': 'تعذّر بدء التنزيل.',
} satisfies ArabicRows;
