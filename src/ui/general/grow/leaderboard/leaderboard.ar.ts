// The Leaderboard page.

export default {
  'Streaks and XP of everyone using Dorvane. First names only; you can hide yourself any time.':
    'سلاسل كل من يستخدم Dorvane ونقاطهم. بالأسماء الأولى فقط، ويمكنك إخفاء نفسك متى شئت.',
  'Share your streak': 'شارك سلسلتك',
  Streaks: 'السلاسل',
  'All time': 'كل الأوقات',
  Refresh: 'تحديث',
  'Sign in to see the leaderboard and your place on it.': 'سجّل الدخول لترى لوحة الصدارة ومكانك فيها.',
  "You're offline. The leaderboard comes back when you're connected.":
    'لا يوجد اتصال. تعود لوحة الصدارة بعودته.',
  'The leaderboard is not available right now. Try again in a minute.':
    'لوحة الصدارة غير متاحة الآن. حاول بعد دقيقة.',
  'The leaderboard needs a hosted Dorvane service. This copy runs on your computer alone.':
    'تحتاج لوحة الصدارة إلى خدمة Dorvane مستضافة، وهذه النسخة تعمل على جهازك وحده.',
  'No XP on the board yet this week. Be the first.': 'لا نقاط على اللوحة هذا الأسبوع بعد. كن الأول.',
  'Nobody is on the board yet. Be the first.': 'لا أحد على اللوحة بعد. كن الأول.',
  '1 person on this board': 'شخص واحد على هذه اللوحة',
  '{n} people on this board': 'عدد الأشخاص على هذه اللوحة: {n}',
  'Hide me from the leaderboard': 'أخفِني من لوحة الصدارة',
  You: 'أنت',
  'A Dorvane user': 'مستخدم Dorvane',
  '(hidden from others)': '(مخفي عن الآخرين)',
  'Level {n} · {look}': 'المستوى {n} · {look}',
};
