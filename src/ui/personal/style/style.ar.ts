// Arabic for the persona and the writing voice.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'How the agent talks to you': 'كيف يخاطبك الوكيل',
  'Dorvane learns this from the tasks you give it, the corrections you make and how you write. Change anything that is not right.':
    'يتعلم Dorvane هذا من المهام التي تسندها إليه، ومن تصحيحاتك، ومن طريقتك في الكتابة. غيّر ما لا يناسبك.',
  'Your choice': 'اختيارك',
  'Reset to what Dorvane learned': 'العودة إلى ما تعلمه Dorvane',
  'Learn again now': 'التعلم من جديد الآن',
  'Learned from your tasks ({requests}) and corrections ({corrections}).':
    'تعلّم من المهام ({requests}) ومن التصحيحات ({corrections}).',

  'Reply length': 'طول الرد',
  Formality: 'الرسمية',
  Directness: 'الصراحة',
  Language: 'اللغة',
  Emoji: 'الرموز التعبيرية',
  'How much it explains': 'مقدار الشرح',
  Short: 'قصير',
  Medium: 'متوسط',
  Detailed: 'مفصّل',
  Neutral: 'معتدل',
  Formal: 'رسمي',
  'Straight to the point': 'مباشر',
  Balanced: 'متوازن',
  Gentle: 'لطيف',
  'Same as my message': 'لغة رسالتي',
  English: 'الإنجليزية',
  Arabic: 'العربية',
  'Arabic and English mixed': 'مزيج من العربية والإنجليزية',
  'A few': 'القليل منها',
  Plenty: 'الكثير منها',
  'Just what was done': 'ما أُنجز فقط',
  'What I need to know': 'ما يلزمني معرفته',
  'Its reasoning too': 'أسبابه أيضًا',

  'Write like me': 'اكتب مثلي',
  'Messages, posts and replies the agent writes for you should sound like you, not like a chatbot. Answer a few questions out loud and it learns your style.':
    'ما يكتبه الوكيل باسمك من رسائل ومنشورات وردود ينبغي أن يشبهك، لا أن يشبه روبوت محادثة. أجب عن بضعة أسئلة كما تتكلم عادةً، فيتعلم أسلوبك.',
  'The agent writes in your voice now.': 'يكتب الوكيل بأسلوبك الآن.',
  'Learned. The agent writes in your voice once a language model works.':
    'تعلّم أسلوبك. وسيكتب به الوكيل حالما يعمل نموذج لغوي.',
  'Answers kept: {n} of {total}.': 'الأجوبة المحفوظة: {n} من {total}.',
  'Answer again': 'الإجابة من جديد',
  'Write like me — {n} of {total}': 'اكتب مثلي — {n} من {total}',
  "Answer the way you'd really say or write it. Dorvane learns your voice from it.":
    'أجب كما تتكلم أو تكتب عادةً، فمن أجوبتك يتعلم Dorvane أسلوبك.',
  'Text a close friend about your weekend, exactly the way you would.':
    'اكتب لصديق مقرب عن عطلتك، تمامًا كما تفعل عادةً.',
  "A client asks for a discount you can't give. Reply to them.": 'يطلب منك عميل خصمًا لا يمكنك منحه. رُدّ عليه.',
  "Write a short post about something you're proud of this month.":
    'اكتب منشورًا قصيرًا عن شيء تفخر به هذا الشهر.',
  'How do you usually start and end your messages? Any words or emoji you always use?':
    'كيف تبدأ رسائلك وتنهيها عادةً؟ وهل من كلمات أو رموز تعبيرية تستخدمها دائمًا؟',
  'Teach it how you write — four quick questions': 'علّمه كيف تكتب: أربعة أسئلة سريعة',
  'Answer by voice': 'الإجابة بالصوت',
  'Or type it here': 'أو اكتبها هنا',
  'That did not come through. Try again': 'لم يصل ما قلته. حاول مجددًا',
  Skip: 'تخطَّ',
  'Forget your answers, and how you write?': 'هل تريد نسيان إجاباتك وطريقتك في الكتابة؟',
  'Forget my style': 'نسيان أسلوبي',
} satisfies ArabicRows;
