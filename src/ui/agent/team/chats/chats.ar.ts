// Team chats, in Arabic.
import type { ArabicRows } from '../../../kit/language/phrase.ts';

export default {
  'Team chats': 'محادثات الفريق',
  'Chats shared with you, and the ones you share, are here.': 'هنا المحادثات التي شوركت معك والتي تشاركها.',
  'Shared with you': 'شوركت معك',
  'Talk with your team and the AI together': 'تحدّث مع فريقك ومع الذكاء الاصطناعي معًا',
  'Start a chat, share it with the team or with people by email, and write @dorvane when you want the AI to answer.':
    'ابدأ محادثة، وشاركها مع الفريق أو مع أشخاص عبر البريد، واكتب \u200E@dorvane حين تريد أن يجيب الذكاء الاصطناعي.',
  'The chat could not be opened.': 'تعذّر فتح المحادثة.',
  'You no longer have access to this chat.': 'لم يعد لديك وصول إلى هذه المحادثة.',
  'Team chat needs a hosted Dorvane service. This copy runs on your computer alone.':
    'تحتاج محادثات الفريق إلى خدمة Dorvane مستضافة. تعمل هذه النسخة على كمبيوترك وحده.',
  '1 here': 'شخص واحد هنا',
  '{n} here': 'الحاضرون: {n}',
  'from phone': 'من الهاتف',
  'from web': 'من الويب',
  'from telegram': 'من Telegram',
  'Sent from your phone': 'أُرسلت من هاتفك',
  'Sent from the web': 'أُرسلت من الويب',
  'Sent from Telegram': 'أُرسلت من Telegram',
  '{name} is typing…': 'يكتب {name}…',
  '{n} people are typing…': 'يكتب الآن: {n}',
  'Seen by {n}': 'عدد من رآها: {n}',
  'Message the team — write @dorvane to ask the AI':
    'راسل الفريق، واكتب \u200E@dorvane لسؤال الذكاء الاصطناعي',
  'Not sent: the chat is not connected. Try again in a moment.':
    'لم تُرسل: المحادثة غير متصلة. أعد المحاولة بعد لحظة.',
  'Share this chat': 'مشاركة هذه المحادثة',
  'Only me': 'أنا وحدي',
  'All the team': 'الفريق كله',
  'Invited emails': 'عناوين مدعوّة',
  'Public link (read-only)': 'رابط عام (للقراءة فقط)',
  'Emails, separated by commas': 'عناوين البريد، مفصولة بفواصل',
  'The AI answers every message (not only when someone writes @dorvane)':
    'يجيب الذكاء الاصطناعي عن كل رسالة (لا حين يكتب أحد \u200E@dorvane فقط)',
  '{n} invited — they get an email and see it in Dorvane.':
    'عدد المدعوّين: {n}. تصلهم رسالة بريد ويرون المحادثة في Dorvane.',
  'Saved.': 'حُفظ.',
} satisfies ArabicRows;
