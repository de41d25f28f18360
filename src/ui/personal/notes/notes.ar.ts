// Arabic for the Notes page and the alarm window.
import type { ArabicRows } from '../../kit/language/phrase.ts';

export default {
  'Yesterday at {time}': 'أمس الساعة {time}',
  'Today at {time}': 'اليوم الساعة {time}',
  'Tomorrow at {time}': 'غدًا الساعة {time}',
  '{date} at {time}': '{date} الساعة {time}',
  Tomorrow: 'غدًا',

  Alarm: 'منبّه',
  Alarms: 'المنبّهات',
  'No alarms. Say “wake me up at 7” or “alarm in 10 minutes”.':
    'لا توجد منبّهات. قل «أيقظني الساعة 7» أو «منبّه بعد 10 دقائق».',
  'No alarms.': 'لا توجد منبّهات.',
  'New alarm time': 'وقت المنبّه الجديد',
  'Add alarm': 'إضافة منبّه',
  'There is an alarm at that time already.': 'يوجد منبّه في هذا الوقت بالفعل.',
  'Cancel alarm': 'إلغاء المنبّه',
  Snoozed: 'مؤجّل',
  Repeat: 'التكرار',
  Once: 'مرة واحدة',
  'Every week': 'كل أسبوع',
  'Every two weeks': 'كل أسبوعين',
  'Every month': 'كل شهر',

  'Coming up': 'القادم',
  'Not marked done': 'لم يُؤكَّد إنجازها',
  'No reminder or routine is due. A reminder tells you something; a routine does the work. Both show up here.':
    'لا تذكيرات ولا مهام مجدولة قادمة. التذكير يخبرك بشيء، والمهمة المجدولة تنجز العمل، وكلاهما يظهر هنا.',
  'Was due: {when}': 'حان موعده: {when}',
  'due: {when}': 'الموعد: {when}',
  'runs on its own': 'تعمل وحدها',
  'asks first': 'تسأل أولًا',
  once: 'مرة واحدة',
  'every day': 'كل يوم',
  'every weekday': 'كل يوم عمل',
  'every week': 'كل أسبوع',
  'every two weeks': 'كل أسبوعين',
  'every month': 'كل شهر',

  'Everything you write down, in one place: your notes, your meetings and the notes you took in them, and the follow-ups linked to each. Kept on this machine. A note with a time in it can become a reminder.':
    'كل ما تدوّنه في مكان واحد: ملاحظاتك واجتماعاتك وما دوّنته فيها والمتابعات المرتبطة بها. يُحفظ على هذا الكمبيوتر، ويمكن للملاحظة التي فيها وقت أن تصير تذكيرًا.',
  'New note': 'ملاحظة جديدة',
  'Write a note. Ctrl+Enter to save.': 'اكتب ملاحظة. Ctrl+Enter للحفظ.',
  'Say “remind me to send the deck at 4” and it becomes a reminder.':
    'قل «ذكّرني بإرسال العرض الساعة 4» فتصير تذكيرًا.',
  'Write “remind me to send the deck at 4” and it becomes a reminder.':
    'اكتب «ذكّرني بإرسال العرض الساعة 4» فتصير تذكيرًا.',
  'Notes are read-only in Incognito.': 'الملاحظات للقراءة فقط في الوضع الخفي.',
  'Notes are read-only in Incognito. Reminders are still saved.':
    'الملاحظات للقراءة فقط في الوضع الخفي، أما التذكيرات فتُحفظ.',
  'That note could not be saved.': 'تعذّر حفظ هذه الملاحظة.',
  'No reminder could be set for that note.': 'تعذّر ضبط تذكير لهذه الملاحظة.',
  'Search notes and meetings': 'ابحث في الملاحظات والاجتماعات',
  'Reading your notes…': 'جارٍ قراءة ملاحظاتك…',
  'Nothing matches “{query}”.': 'لا شيء يطابق «{query}».',
  'No notes.': 'لا توجد ملاحظات.',

  Meeting: 'اجتماع',
  'Open the meeting': 'افتح الاجتماع',
  'Follow up': 'متابعة',
  'Follow-ups': 'المتابعات',
  'Write a follow-up note': 'اكتب ملاحظة متابعة',
  'Write a follow-up. Ctrl+Enter to save.': 'اكتب متابعة. Ctrl+Enter للحفظ.',
  'Follow-up to the meeting “{title}”': 'متابعة لاجتماع «{title}»',
  'Follow-up to “{title}”': 'متابعة لـ«{title}»',
  'Make this a reminder': 'اجعلها تذكيرًا',
  'Remind me again': 'ذكّرني مرة أخرى',
  said: 'قيلت',
  typed: 'كُتبت',
  'from a meeting': 'من اجتماع',
  'from a selection': 'من نص محدّد',
  'by Dorvane': 'من Dorvane',
  'meeting notes': 'ملاحظات اجتماع',
  'now a reminder': 'صارت تذكيرًا',
  'now an alarm': 'صارت منبّهًا',
  'now a routine': 'صارت مهمة مجدولة',
  'now a task': 'صارت مهمة',

  'Missed by {time} — set for {at}.': 'تأخّر {time} عن موعده {at}.',
  'Snooze {minutes} min': 'تأجيل {minutes} دقائق',
  'Hold {keys} to bring the keyboard here, and Esc snoozes.':
    'اضغط {keys} مطوّلًا لتنتقل لوحة المفاتيح إلى هنا، ثم يؤجّل زر Esc.',
  'Or press your push-to-talk key and say “stop” or “snooze”.':
    'أو استخدم اختصار «اضغط وتكلّم» وقل «توقف» أو «أجّل».',
} satisfies ArabicRows;
