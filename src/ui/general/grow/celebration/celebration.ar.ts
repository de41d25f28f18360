// Celebrations.

export default {
  Nice: 'رائع',
  'You started a streak': 'بدأت سلسلة',
  '{n}-day streak': 'سلسلة من {n} يوم',
  'Use Dorvane tomorrow and it becomes two.': 'استخدم Dorvane غدًا فتصير يومين.',
  '{n} XP today. The chest is yours.': '{n} نقطة اليوم. الصندوق لك.',
  'A streak freeze': 'تجميد للسلسلة',
  'Level {m} brings a streak freeze.': 'المستوى {m} يمنحك تجميدًا للسلسلة.',
  "Today's challenge, done.": 'أنجزت تحدي اليوم.',
  "This week's challenge, done.": 'أنجزت تحدي هذا الأسبوع.',
  'Double or Nothing: won': 'الضعف أو لا شيء: ربحت',
  'Seven days in a row. You staked one freeze and got two.':
    'سبعة أيام متتالية. راهنت بتجميد واحد فنلت اثنين.',
  'Double or Nothing: lost': 'الضعف أو لا شيء: خسرت',
  'A day was missed, so the staked freeze is gone. Start again whenever you like.':
    'فاتك يوم فذهب التجميد الذي راهنت به. ابدأ من جديد متى شئت.',
  'A freeze saved your streak': 'أنقذ تجميدٌ سلسلتك',
  'Yesterday was covered, and today counts. {n} days and going.':
    'غُطّي يوم أمس واحتُسب اليوم. أيامك {n} وما زالت مستمرة.',
};
