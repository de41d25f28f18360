// Shared memory and the Business mind, in Arabic.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'What your team and your company have shared — meetings, notes, documents and decisions — each with who it came from. Ask and the agent use it too, within what you are allowed to see.':
    'ما شاركه فريقك وشركتك من اجتماعات وملاحظات ومستندات وقرارات، مع اسم من شارك كلًّا منها. تستخدمه صفحة «اسأل» والوكيل أيضًا، في حدود ما يُسمح لك برؤيته.',
  Everything: 'الكل',
  Company: 'الشركة',
  'Shared with': 'شورك مع',
  'Search shared memory': 'ابحث في الذاكرة المشتركة',
  'Nothing shared here yet.': 'لا شيء مشترك هنا بعد.',
  'Share something': 'شارك شيئًا',
  'Your own notes stay on your computer. What you share here is seen by the team or the company, with your name on it.':
    'تبقى ملاحظاتك على كمبيوترك. وما تشاركه هنا يراه الفريق أو الشركة وعليه اسمك.',
  'Share with': 'المشاركة مع',
  'My team': 'فريقي',
  'The whole company': 'الشركة كلها',
  'What the team should know': 'ما ينبغي أن يعرفه الفريق',
  'Delete this from shared memory for everyone?': 'هل تريد حذف هذا من الذاكرة المشتركة للجميع؟',
  'Where this meeting goes': 'أين يذهب هذا الاجتماع',
  'Shared with the company': 'شورك مع الشركة',
  'Shared with your team': 'شورك مع فريقك',
  "The company's own knowledge — policies, processes, how you win clients and who does what — for everyone in the workspace, encrypted with the company's own key.":
    'معرفة الشركة الخاصة بها: السياسات، وطرق العمل، وكيف تكسبون العملاء، ومن يفعل ماذا. لكل من في مساحة العمل، ومشفّرة بمفتاح الشركة.',
  'No company memory.': 'لا توجد ذاكرة للشركة.',
  'Business mind': 'عقل الشركة',
  'One click: the agent gathers how the business works into one encrypted, organised folder — roles, how clients are found, processes and meetings — and you edit it here.':
    'بنقرة واحدة يجمع الوكيل طريقة عمل الشركة في مجلد واحد منظّم ومشفّر: الأدوار، وكيف يُعثر على العملاء، وطرق العمل، والاجتماعات. ثم تعدّله هنا.',
  'Build the Business mind': 'ابنِ عقل الشركة',
  'Publish the folder': 'انشر المجلد',
  'Before I start: where should I look for how this business works, where must I never look, and what words or names should I search for? Answer with a voice note or type it.':
    'قبل أن أبدأ: أين أبحث عن طريقة عمل هذه الشركة؟ وأين يجب ألا أنظر أبدًا؟ وما الكلمات أو الأسماء التي أبحث عنها؟ أجب بصوتك أو كتابةً.',
  'Where to look': 'أين أبحث',
  'Never touch': 'ما لا يُمسّ',
  'Words and names to search for': 'كلمات وأسماء للبحث عنها',
  'Use your push-to-talk key in a box to answer by voice.':
    'استخدم اختصار «اضغط وتكلّم» داخل الخانة لتجيب بصوتك.',
  'The Business mind folder could not be made, so nothing was started.':
    'تعذّر إنشاء مجلد عقل الشركة، فلم يبدأ شيء.',
  'The agent is building the Business mind. Follow it on the Agent page; publish it here when it is done.':
    'يبني الوكيل عقل الشركة الآن. تابعه في صفحة الوكيل، وانشره هنا حين ينتهي.',
  'The agent is building the Business mind, but your answers could not be shared with the company.':
    'يبني الوكيل عقل الشركة الآن، لكن تعذّرت مشاركة إجاباتك مع الشركة.',
  'There is no Business mind folder yet. Build it first.': 'لا يوجد مجلد لعقل الشركة بعد. ابنِه أولًا.',
  'The folder could not be read.': 'تعذّرت قراءة المجلد.',
  '{n} section published to company memory.': 'عدد الأقسام المنشورة في ذاكرة الشركة: {n}.',
  '{n} sections published to company memory.': 'عدد الأقسام المنشورة في ذاكرة الشركة: {n}.',
  'Not published, and left as they were: {names}.': 'أقسام لم تُنشر وبقيت كما كانت: {names}.',
} satisfies ArabicRows;
