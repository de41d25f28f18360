// The people of the user's meetings, in Arabic.
export default {
  'No role saved': 'لا دور محفوظًا',
  'Not confirmed yet': 'لم يُؤكَّد بعد',
  '1 meeting': 'اجتماع واحد',
  '{count} meetings': 'الاجتماعات: {count}',
  'last {date}': 'آخرها {date}',
  'Find a person': 'ابحث عن شخص',
  'Nobody matches that.': 'لا أحد يطابق ذلك.',
  'Nobody here. People appear here after a meeting with them.': 'لا أحد هنا. يظهر الأشخاص هنا بعد اجتماعك بهم.',
  'Everyone your meetings have seen. Open somebody to see the meetings they were in, what they said, the tasks that are theirs or that you owe them, and the notes and memory that mention them.':
    'كل من ظهر في اجتماعاتك. افتح أحدهم لترى اجتماعاته وما قاله، والمهام التي عليه أو التي عليك له، والملاحظات والذاكرة التي تذكره.',
  'Reading who you have met…': 'جارٍ قراءة من التقيت بهم…',
  'Nothing about them yet beyond their name.': 'لا شيء عنه بعد سوى اسمه.',
  'You owe them this': 'هذه عليك له',
  "{name}'s": 'مهمة {name}',
  'What they said': 'ما قاله',
  'What Dorvane remembers': 'ما يتذكره Dorvane',
  Everyone: 'الجميع',
  'Reading everything about them…': 'جارٍ قراءة كل شيء عنه…',
  'That person is no longer on the list.': 'لم يعد هذا الشخص في القائمة.',
  'Tell me everything about {name}: what they said, what they asked for, what I owe them, and anything in my email, calendar or notes about them.':
    'أخبرني بكل شيء عن {name}: ما قاله، وما طلبه، وما عليّ له، وأي شيء عنه في بريدي أو تقويمي أو ملاحظاتي.',
  'Seen in meetings, not confirmed yet': 'ظهر في اجتماعات، ولم يُؤكَّد بعد',
  'also {names}': 'ويُعرف أيضًا باسم {names}',
  'Ask about {name}': 'اسأل عن {name}',
  'Where to reach them': 'أين يمكن الوصول إليهم',
  'Follow-ups and tasks from your meetings go there, once you send them.':
    'تصل إليه المتابعات والمهام من اجتماعاتك حين ترسلها.',
};
