// The Progress page.

export default {
  "Your streak, your daily goal and everything you've done with Dorvane. Every number here is your own.":
    'سلسلتك وهدفك اليومي وكل ما أنجزته مع Dorvane. كل رقم هنا من صنعك.',
  Share: 'مشاركة',
  'Longest streak: {n} day': 'أطول سلسلة: {n} يوم',
  'Longest streak: {n} days': 'أطول سلسلة: {n} يوم',
  'XP today': 'نقاط اليوم',
  'of {n} XP': 'من {n} نقطة',
  'Reached. The chest held a streak freeze.': 'تحقق. كان في الصندوق تجميد للسلسلة.',
  'Reached. The chest held {n} XP.': 'تحقق. كان في الصندوق {n} نقاط.',
  '{n} XP to go, then the chest opens.': 'بقيت {n} نقطة ثم يُفتح الصندوق.',
  'Pick a goal below to get a chest each day you reach it.':
    'اختر هدفًا في الأسفل لتنال صندوقًا في كل يوم تحققه فيه.',
  'Your {n}-day streak ended. Freezes you held are still yours. Start a new one today.':
    'انتهت سلسلة أيامك الـ{n}. ما كان معك من تجميدات باقٍ لك. ابدأ سلسلة جديدة اليوم.',
  'Use Dorvane today to start a streak. A dictation, a task, a question: anything counts.':
    'استخدم Dorvane اليوم لتبدأ سلسلة. إملاء أو مهمة أو سؤال: كل شيء يُحتسب.',
  'A freeze kept your streak alive yesterday, and today counts. Welcome back.':
    'أبقى تجميدٌ سلسلتك أمس، واحتُسب اليوم. أهلًا بعودتك.',
  'Today counts. Come back tomorrow to make it {n}.': 'احتُسب اليوم. عُد غدًا لتصل سلسلتك إلى {n} يوم.',
  'A freeze covered yesterday. Use Dorvane today or the streak ends.':
    'غطّى تجميدٌ يوم أمس. استخدم Dorvane اليوم وإلا انتهت السلسلة.',
  "Today isn't counted yet. One dictation before midnight keeps your streak.":
    'لم يُحتسب اليوم بعد. إملاء واحد قبل منتصف الليل يُبقي سلسلتك.',
  '{xp} XP in all. {need} XP to level {next}.': 'مجموعك {xp} نقطة. بقيت {need} نقطة للمستوى {next}.',
  'The way ahead': 'الطريق أمامك',
  'Level {n}: a streak freeze': 'المستوى {n}: تجميد للسلسلة',
  'Every fifth level gives you a streak freeze.': 'كل خمسة مستويات تمنحك تجميدًا للسلسلة.',
  '{name} the {look}': '{name} {look}',
  'New look at level {n}: {look}.': 'مظهر جديد في المستوى {n}: {look}.',
  'Every look unlocked.': 'فتحت كل المظاهر.',
  'Pick a daily goal to start getting a challenge every day and three every week.':
    'اختر هدفًا يوميًا ليصلك تحدٍّ كل يوم وثلاثة كل أسبوع.',
  '1 freeze': 'تجميد واحد',
  'Show me how': 'أرني كيف',
  'Streak freezes': 'تجميدات السلسلة',
  'None held right now.': 'ليس معك أي تجميد الآن.',
  '1 held.': 'معك تجميد واحد.',
  '{n} held.': 'معك {n} تجميد.',
  "A freeze covers one day you don't use Dorvane, so the streak survives it. You can hold two.":
    'يغطي التجميد يومًا لا تستخدم فيه Dorvane فتبقى السلسلة. يمكنك الاحتفاظ باثنين.',
  '· Everybody begins with one.': '· يبدأ الجميع بتجميد واحد.',
  '· Reach your daily goal while holding none: the chest gives one.':
    '· حقّق هدفك اليومي وليس معك تجميد: يمنحك الصندوق واحدًا.',
  '· Use Dorvane on 5 days in a week.': '· استخدم Dorvane في 5 أيام من أسبوع واحد.',
  '· Every fifth level.': '· كل خمسة مستويات.',
  '· Win Double or Nothing.': '· اربح «الضعف أو لا شيء».',
  'A freeze with no room for it becomes 10 XP.': 'التجميد الذي لا مكان له يصير 10 نقاط.',
  'Double or Nothing': 'الضعف أو لا شيء',
  "Stake one streak freeze. Use Dorvane 7 days in a row and you get two back. Miss a day and the staked one is gone. A day covered by a freeze doesn't count.":
    'راهن بتجميد واحد. استخدم Dorvane سبعة أيام متتالية فتسترد اثنين، وإن فاتك يوم خسرته. اليوم الذي يغطيه تجميد لا يُحتسب.',
  'Day {n} of {total}': 'اليوم {n} من {total}',
  'Day {n} of {total}. Keep going.': 'اليوم {n} من {total}. واصل.',
  'You won: two freezes for one.': 'ربحت: تجميدان مقابل واحد.',
  'That one was lost.': 'خسرت هذه المرة.',
  'Stake a freeze': 'راهن بتجميد',
  'You need a streak freeze to stake.': 'تحتاج إلى تجميد لتراهن به.',
  'You can stake again tomorrow.': 'يمكنك الرهان مجددًا غدًا.',
  "That didn't start. Check your connection and try again.": 'لم يبدأ الرهان. تحقق من اتصالك وحاول مجددًا.',
  'Too few days are left for it this week.': 'لم يبقَ من الأسبوع ما يكفي من الأيام لإنجازه.',
  Achievements: 'الإنجازات',
  'Five tiers each, from your own counts.': 'خمس مراتب لكل منها، بحسب أرقامك.',
  'All five tiers': 'المراتب الخمس كلها',
  'How XP works': 'كيف تُحسب نقاط الخبرة',
  'A dictation: 1 XP, and 1 more for every 20 words, up to 6. Under three words earns nothing.':
    'الإملاء: نقطة، ونقطة أخرى لكل 20 كلمة، حتى 6 نقاط. ما دون ثلاث كلمات لا يكسب شيئًا.',
  'A finished agent task: 5 XP.': 'مهمة أتمّها الوكيل: 5 نقاط.',
  'A question to Ask 3 XP, and 3 more for each thing that it does for you; a meeting 10 XP; a note, a reminder, an alarm, Fix, reading aloud or a voice shortcut 2 XP; naming a song 1 XP.':
    'السؤال في «اسأل» 3 نقاط، و3 أخرى لكل شيء ينفّذه لك؛ والاجتماع 10؛ والملاحظة أو التذكير أو المنبّه أو التصحيح أو القراءة بصوت عالٍ أو الاختصار الصوتي نقطتان؛ والتعرّف على أغنية نقطة.',
  'A reminder that you say or write is kept as a note too, and earns the XP of both.':
    'التذكير الذي تقوله أو تكتبه يُحفظ ملاحظةً أيضًا، فتنال نقاط الاثنين.',
  'The first time you use each of these: {n} XP. An alarm counts as a reminder.':
    'أول استخدام لكل مما سبق: {n} نقاط. ويُحسب المنبّه تذكيرًا.',
  "Your daily goal's chest, challenges and Double or Nothing pay on top.":
    'وفوق ذلك صندوق هدفك اليومي والتحديات و«الضعف أو لا شيء».',
  'Your daily goal': 'هدفك اليومي',
  'XP a day. Changing it counts from today; past days keep the goal they had.':
    'نقاط الخبرة في اليوم. يسري تغييره من اليوم، وتحتفظ الأيام الماضية بهدفها.',
  'Fix or a voice shortcut: 2 XP.': 'التصحيح أو الاختصار الصوتي: نقطتان.',
};
