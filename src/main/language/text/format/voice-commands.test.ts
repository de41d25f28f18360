import { expect, test, vi } from 'vitest';
import { SPOKEN_MARKS } from '../../../../shared/commands/command-guide.ts';
import { applySpokenEmoji } from './emoji.ts';
import { applySpokenMaths } from './maths.ts';
import { applyVoiceCommands } from './voice-commands.ts';

const GLYPHS = {
  'full stop': '.',
  comma: ',',
  'question mark': '?',
  'new line': '\n',
  'new paragraph': '\n\n',
};
const ARABIC_GLYPHS: Partial<Record<string, string>> = { comma: '،', 'question mark': '؟' };

test.each(Object.entries(SPOKEN_MARKS))('writes what Help lists: %s, %s', (english, arabic) => {
  const glyph = GLYPHS[english as keyof typeof SPOKEN_MARKS];
  const written = (text: string) => applyVoiceCommands(text, 'prose', true);
  expect(written(`they are home ${english} the key is there`)).toContain(`home${glyph}`);
  expect(written(`وصلنا البيت ${arabic} العيال نايمين`)).toContain(`البيت${ARABIC_GLYPHS[english] ?? glyph}`);
});

test.each([
  ['hello new paragraph one new line two', 'hello\n\nOne\nTwo'],
  ['shopping bullet point milk next item eggs next item tea', 'shopping\n- Milk\n1. Eggs\n1. Tea'],
  ['السلام عليكم new line عامل ايه', 'السلام عليكم\nعامل ايه'],
  ['list colon new line bullet point milk bullet point iPhone', 'list:\n- Milk\n- iPhone'],
  ['she said open quote never close quote and left', 'she said "never" and left'],
  ['hello add a new line bye', 'hello\nBye'],
  ['Bullet point, milk. Bullet point, we need eggs.', '- Milk\n- We need eggs.'],
  ['she said quote never unquote and left', 'she said "never" and left'],
  ['عامل ايه علامة استفهام وحشتني', 'عامل ايه؟ وحشتني'],
  ['عيش فاصلة جبنة فاصلة وبيض', 'عيش، جبنة، وبيض'],
  ['الأستاذة هالة نقطتان نرفق لكم كشف الحساب نقطة', 'الأستاذة هالة: نرفق لكم كشف الحساب.'],
  ['ازيك يا طنط سعاد فاصلة وحشتيني جدا', 'ازيك يا طنط سعاد، وحشتيني جدا'],
  ['رقمي صفر واحد صفر اتنين تلاتة أربعة خمسة ستة سبعة تمانية تسعة', 'رقمي 01023456789'],
  [
    'كلمني على زيرو عشرة، ستة وتسعين، تلاتة وأربعين، اتنين وعشرين، بس بالليل',
    'كلمني على 010964322، بس بالليل',
  ],
  ['call oh seven seven, eleven, twenty, thirty five, sixty', 'call 07711203560'],
  ['طلبات البيت نقطتين لبن وعيش وجبنة', 'طلبات البيت: لبن وعيش وجبنة'],
  ['وصلنا البيت نقطة العيال نايمين', 'وصلنا البيت. العيال نايمين'],
  ['خلصت الشغل نقطة هكلمك بعد شوية', 'خلصت الشغل. هكلمك بعد شوية'],
  ...[
    'ناقش الوزير نقطة الخلاف',
    'سجل الفريق نقطتين في الشوط الأول',
    'رفعنا السعر نقطة مئوية',
    'we have math period then lunch',
    'the lunch period we share',
  ].map((words) => [words, words]),
  ['the answer is no period', 'the answer is no.'],
  ['smoker colon no full stop', 'smoker: no.'],
  ['the (notice period) applies comma I think full stop', 'the (notice period) applies, I think.'],
  ['توجد فاصلة زائدة في السطر', 'توجد فاصلة زائدة في السطر'],
  ['we got home period the kids are asleep', 'we got home. The kids are asleep'],
  ['نرفق لكم العقد فاصلة ونرجو توقيعه.', 'نرفق لكم العقد، ونرجو توقيعه.'],
  ["It's late full stop.", "It's late."],
  ['wow exclamation', 'wow!'],
  ["That's all period", "That's all."],
  ['I said yes comma he said no full stop', 'I said yes, he said no.'],
  ['Dear Mr Patel comma thank you for your letter full stop', 'Dear Mr Patel, thank you for your letter.'],
  ['To pack: bullet point socks, bullet point hat.', 'To pack:\n- Socks\n- Hat'],
  ['Her new line of shoes is item number one.', 'Her new line of shoes is item number one.'],
  ['Her new line manager is from Accra.', 'Her new line manager is from Accra.'],
  ['Number one, the price. Number two, the date.', 'Number one, the price. Number two, the date.'],
  [
    'Before you go, number one, turn off the gas, number two, lock the door, number three, feed the fish.',
    'Before you go:\n1. Turn off the gas\n2. Lock the door\n3. Feed the fish',
  ],
  ['الطلبات نقطتين أولا لبن ثانيا بيض ثالثا جبنة رومي', 'الطلبات:\n1. لبن\n2. بيض\n3. جبنة رومي'],
  [
    'I live at number one, Omar at number two, Ali at number three.',
    'I live at number one, Omar at number two, Ali at number three.',
  ],
  ['I added a new line to the poem.', 'I added a new line to the poem.'],
  ['My list number one milk next item eggs', 'My list\n1. Milk\n1. Eggs'],
  // Retractions.
  ["I'll be there at five scratch that. See you", 'See you'],
  ['Hi. Meet Dr. Adel at 5.30. Scratch that. Meet at six.', 'Hi. Meet at six.'],
  ['One. Two. Three. Scratch that. Scratch that.', 'One.'],
  ['You should scratch that idea.', 'You should scratch that idea.'],
  ['list bullet point milk scratch that eggs', 'list\n- Eggs'],
  ['انت فين؟ هاجي بكره scratch that هاجي النهارده', 'انت فين؟ هاجي النهارده'],
  // Punctuation.
  ['really question mark exclamation mark', 'really?!'],
  ['meet at noon period', 'meet at noon.'],
  ['Is it ready? Question mark.', 'Is it ready?'],
  ['جاهز؟ Question mark.', 'جاهز?'],
  ['We won, question mark, exclamation mark!', 'We won?!'],
  ['in the notice period', 'in the notice period'],
  ['I am still waiting period', 'I am still waiting.'],
  ['that ends in a question mark', 'that ends in a question mark'],
  ['yes type a semi-colon no', 'yes; no'],
  ['wait insert an elipsis then go', 'wait… then go'],
  ['well add an open paren hi type a dash there', 'well (hi - there'],
  ['write a hash tag', '#tag'],
  ['write the report, then write a to do list', 'write the report, then write a to do list'],
  ['Put the numbers in a table.', 'Put the numbers in a table.'],
  ['it ends in a colon', 'it ends in a colon'],
  ['This is what we need colon.', 'This is what we need:'],
  ['a cough comma no fever comma no weight loss period', 'a cough, no fever, no weight loss.'],
  ['The price open parenthesis net close parenthesis is low', 'The price (net) is low'],
  ['yes open paren mostly close paren and no', 'yes (mostly) and no'],
  ['Best regards, comma, new line, Yuki.', 'Best regards,\nYuki'],
  ['See you. Regards, new line, Dr. Hassan.', 'See you. Regards,\nDr. Hassan'],
  ['Bring the following colon', 'Bring the following:'],
  ['ذهب الولد إلى نقطة نقطة نقطة', 'ذهب الولد إلى…'],
  [
    'Thanks again, comma, new line, Dr. Mona Adel, new line, Head of Sales.',
    'Thanks again,\nDr. Mona Adel\nHead of Sales',
  ],
  ['شكرا لكم، فاصلة، سطر جديد، أحمد.', 'شكرا لكم،\nأحمد'],
  ['Thanks, comma, new line, Ben, full stop.', 'Thanks,\nBen.'],
  ['Hi Ben, comma, new line, good news.', 'Hi Ben,\nGood news.'],
  ['Dear Sam, comma. New line. Hi, full stop.', 'Dear Sam,\nHi.'],
  // The recogniser writes a comma at each pause.
  ['He said, quote, never again, unquote.', 'He said "never again".'],
  ['The book is called open quote, Dune, close quote.', 'The book is called "Dune".'],
  [
    'The results, open parenthesis, see page 4, close parenthesis, are good.',
    'The results (see page 4) are good.',
  ],
  ['Thanks, comma, see you tomorrow.', 'Thanks, see you tomorrow.'],
  ['Are you coming, question mark, we leave at 5.', 'Are you coming? We leave at 5.'],
  ['To buy, colon, new line, dash milk, new line, dash, eggs.', 'To buy:\n- Milk\n- Eggs'],
  [
    'Hi Sarah comma thanks for the file comma see you period bye',
    'Hi Sarah, thanks for the file, see you. Bye',
  ],
  ['هلا نوف نقطتين الغدا عند أمي', 'هلا نوف: الغدا عند أمي'],
  ['شكرا فاصلة هو يعمل لدينا نقطة', 'شكرا، هو يعمل لدينا.'],
  ['We had to dash comma sorry period', 'We had to dash, sorry.'],
  ['مرفق الكشف نقطة سطر جديد في انتظار ردك نقطة', 'مرفق الكشف.\nفي انتظار ردك.'],
  ['السيد المدير فاصلة سطر جديد أرجو الموافقة نقطة', 'السيد المدير،\nأرجو الموافقة.'],
  ['راجع البند فتح قوس الخامس إغلاق قوس قبل الغد', 'راجع البند (الخامس) قبل الغد'],
  ['قال لي افتح علامة تنصيص لا اقفل علامة تنصيص ومشي', 'قال لي "لا" ومشي'],
  ['قال لي افتح اقتباس لا تتأخر أغلق اقتباس', 'قال لي "لا تتأخر"'],
  ['أرسلوا الفاتورة قبل نهاية الأسبوع نقطة', 'أرسلوا الفاتورة قبل نهاية الأسبوع.'],
  ['هو قال إنه مسافر بكرة نقطة هل تعرف السبب علامة استفهام', 'هو قال إنه مسافر بكرة. هل تعرف السبب؟'],
  ['عندنا meeting مع الـ team فاصلة لا تنسى', 'عندنا meeting مع الـ team، لا تنسى'],
  ['السعر افتح قوس دون الضريبة أغلق القوس معقول', 'السعر (دون الضريبة) معقول'],
  ['إنت جاي النهارده علامة استفهام', 'إنت جاي النهارده؟'],
  ['We met type a comma in Cairo', 'We met, in Cairo'],
  ['Dad put a full stop to that idea.', 'Dad put a full stop to that idea.'],
  ["I'd question Mark about the missing invoices.", "I'd question Mark about the missing invoices."],
  ['He put a comma in the wrong place.', 'He put a comma in the wrong place.'],
  ['We met the team full stop. They were late.', 'We met the team. They were late.'],
  ['Hi Ben comma is the file ready question mark', 'Hi Ben, is the file ready?'],
  ['What are you looking for question mark', 'What are you looking for?'],
  ['one newline two line break three', 'one\nTwo\nThree'],
  ['blue cotton curtains comma 2 metres long', 'blue cotton curtains, 2 metres long'],
  [
    'It was not his fault, dash, the brakes had failed. Period.',
    'It was not his fault - the brakes had failed.',
  ],
  [
    'I checked the logs, comma. But there was nothing. Full stop.',
    'I checked the logs, but there was nothing.',
  ],
  ['Solve for X. Semicolon. Then check it.', 'Solve for X; then check it.'],
  ['الضغط 130 على 80 فاصلة النبض منتظم نقطة', 'الضغط 130 على 80، النبض منتظم.'],
  ['الدرس خلص، نقطة. في أسئلة؟ علامة استفهام.', 'الدرس خلص. في أسئلة؟'],
  ['Question mark.', '?'],
  ['My mother is coming, Comma so I leave early. Full stop', 'My mother is coming, so I leave early.'],
  ['وصلت البيت، نقطة هكلمك بعد شوية، نقطة', 'وصلت البيت. هكلمك بعد شوية.'],
  ['فقرة جديدة. ثانيا، فاصلة، نطلب التعويض.', 'ثانيا، نطلب التعويض.'],
  ['line one new line line two', 'line one\nLine two'],
  ['New paragraph the second test failed period', 'The second test failed.'],
  ['New line managers get a course.', 'New line managers get a course.'],
  ['New line will open in May.', 'New line will open in May.'],
  ['New line we are late', 'We are late'],
  [
    'Present, colon, Anna, Ben and Chidi. Apologies, colon, none.',
    'Present: Anna, Ben and Chidi. Apologies: none.',
  ],
  ['He examined the liver, colon, spleen and bladder.', 'He examined the liver, colon, spleen and bladder.'],
  ["There's one way to find out, dash, ask him.", "There's one way to find out - ask him."],
  ['أضفت فقرة جديدة عن التكاليف', 'أضفت فقرة جديدة عن التكاليف'],
  ['كتب المحرر فقرة جديدة', 'كتب المحرر فقرة جديدة'],
  ['تم إضافة فقرة جديدة للعقد', 'تم إضافة فقرة جديدة للعقد'],
  ['شكرا لكم سطر جديد. أخوكم خالد', 'شكرا لكم\nأخوكم خالد'],
  ["She's in her blue period.", "She's in her blue period."],
  ['أضفنا سطر جديد في الجدول', 'أضفنا سطر جديد في الجدول'],
  ['نراكم في البيت سطر جديد لا تتأخروا', 'نراكم في البيت\nلا تتأخروا'],
  ['She feels fine comma but her colon needs a look period', 'She feels fine, but her colon needs a look.'],
  ['Your period is late comma call the clinic period', 'Your period is late, call the clinic.'],
  ["We won the final exclamation mark I can't believe it.", "We won the final! I can't believe it."],
  ['Remove the last exclamation mark I typed.', 'Remove the last exclamation mark I typed.'],
  ['كسبنا النهائي علامة تعجب مبروك للجميع', 'كسبنا النهائي! مبروك للجميع'],
  ['I merged it, fullstop. Is it live questionmark', 'I merged it. Is it live?'],
  [
    'The title, comma, open quote, The Long Road, close quote, comma, is underlined.',
    'The title, "The Long Road", is underlined.',
  ],
  // Maths.
  ['Call me on five five five, oh one nine eight.', 'Call me on 5550198.'],
  ['The code is four four one, two nine seven.', 'The code is 441297.'],
  ['Rooms two and room two oh five, two oh six', 'Rooms two and room 205, 206'],
  ['She won six four, six three, seven five.', 'She won six four, six three, seven five.'],
  ['الإيجار بقى سبع تلاف وخمسميت جنيه', 'الإيجار بقى 7500 جنيه'],
  ['النسبة ثلاثة وثمانين بالمئة', 'النسبة 83%'],
  ['The total is one thousand two hundred and fifty dollars', 'The total is 1250 dollars'],
  ['It leaves at seven forty-five p.m. or eight oh five a.m.', 'It leaves at 7:45 p.m. or 8:05 a.m.'],
  ['Pressure one thirty over eighty five, pulse fine', 'Pressure 130/85, pulse fine'],
  ['رقم الطلب أربعة سبعة اثنان تسعة', 'رقم الطلب 4729'],
  ['The school was built in nineteen sixty eight', 'The school was built in 1968'],
  ["We're in room two oh five", "We're in room 205"],
  ['The lamp costs nineteen dollars and ninety nine cents', 'The lamp costs $19.99'],
  ['عايزين أربعين كرسي وخمس ترابيزات', 'عايزين 40 كرسي وخمس ترابيزات'],
  ['عندنا احدعشر موظف وسبعطعشر متدرب', 'عندنا 11 موظف و17 متدرب'],
  ['بلغت الحرارة خمسا وأربعين درجة', 'بلغت الحرارة 45 درجة'],
  ['كلمني على زيرو حداشر اتنين تلاتة أربعة خمسة ستة سبعة تمانية تسعة', 'كلمني على 01123456789'],
  ['الولد حرارته تمانية وتلاتين فاصلة خمسة', 'الولد حرارته 38.5'],
  ['Dinner was two thousand five hundred with tips', 'Dinner was two thousand five hundred with tips'],
  ['It cost two point five oh dollars', 'It cost 2.50 dollars'],
  ['My code is double zero nine four', 'My code is 0094'],
  [
    'We owe twelve million three hundred forty five thousand six hundred and seventy eight pounds',
    'We owe 12,345,678 pounds',
  ],
  ['السعر ألف وخمس مئة ريال', 'السعر 1500 ريال'],
  ['عندي ثلاث مئة وخمسة وستون يوما', 'عندي 365 يوما'],
  ['المبلغ مليون ومئتين ألف جنيه', 'المبلغ 1,200,000 جنيه'],
  ['حضر خمسة وعشرين مليون', 'حضر 25 مليون'],
  ['عملت أربعاً و عشرين ساعة', 'عملت 24 ساعة'],
  ['The bill is for four hundred and fifty pounds', 'The bill is for £450'],
  ['I traded it for a hundred and twenty pounds of rice', 'I traded it for 120 pounds of rice'],
  ['Milk, new line, eggs, new line, brown bread.', 'Milk\nEggs\nBrown bread.'],
  ['The meeting is at ten, new line, the room is small.', 'The meeting is at ten.\nThe room is small.'],
  ['Sam, new line, thanks for the lovely cake.', 'Sam,\nThanks for the lovely cake.'],
  ['Dial double oh four four seven nine', 'Dial 004479'],
  ['الحساب طلع تلتمية خمسة وعشرين جنيه', 'الحساب طلع 325 جنيه'],
  ['الكنبة بتلات آلاف وخمسمية جنيه', 'الكنبة بـ 3500 جنيه'],
  ['ضغطي طلع مية وتلاتين على خمسة وتمانين', 'ضغطي طلع 130/85'],
  ['وزعنا مية وعشرين على خمسة', 'وزعنا 120 على خمسة'],
  // Both ends of a range are written alike.
  ['الدوام من عشرة الصبح لحداشر', 'الدوام من عشرة الصبح لحداشر'],
  ['الدوام من حداشر لخمسة ونص', 'الدوام من حداشر لخمسة ونص'],
  ['العمر من عشرين لتلاتين سنة', 'العمر من 20 لـ 30 سنة'],
  ['الإيجار بقى سبعة آلاف وخمسمية جنيه', 'الإيجار بقى 7500 جنيه'],
  ['دفعنا مية وخمسين ألف سنة ألفين وأربعتاشر', 'دفعنا 150,000 سنة 2014'],
  [
    "I've a hundred and one things to do for five thousand people",
    "I've a hundred and one things to do for five thousand people",
  ],
  ['هات مية وخمسة عيش، وألف سلامة عليك', 'هات مية وخمسة عيش، وألف سلامة عليك'],
  ['زاد سبعة فاصلة خمسة بالمئة', 'زاد سبعة فاصلة خمسة بالمئة'],
  ['one plus one equals two', '1 + 1 = 2'],
  ['seven times eight is fifty-six', '7 × 8 is 56'],
  ['Take five hundred milligrams for two hundred days', 'Take 500 milligrams for two hundred days'],
  ['two plus three plus four', '2 + 3 + 4'],
  ['x plus two, x plus y, a plus b', 'x + 2, x plus y, a plus b'],
  ['three times four. twenty over two', '3 × 4. 20 / 2'],
  ['It was one hundred and thirty over eighty-five.', 'It was 130/85.'],
  ['three times four people, twenty over two weeks', 'three times four people, twenty over two weeks'],
  ['version two point oh five point three', 'version 2.05.3'],
  ['three point one four is a hundred per cent', '3.14 is 100%'],
  ['two thousand twenty four minus 1,000', '2024 - 1000'],
  ["one two three plus four, it's minus five", "one two three plus four, it's minus five"],
  // Emoji.
  ['great job thumbs up emoji !', 'great job 👍!'],
  ['three fire emojis and 20 star imojis', `🔥🔥🔥 and ${'⭐'.repeat(10)}`],
  ['send a heart emoji', 'send ❤️'],
  ['the avocado emoji, an umbrella emoji', '🥑, ☂️'],
  ['two medium dark skin tone peace emojis', '✌🏾✌🏾'],
  ['مبروك party emoji', 'مبروك 🎉'],
  ['emoji, a new emoji', 'emoji, a new emoji'],
  // Paragraphs.
  [
    'It was Mr. A. Azouvi and Dr. D. Blades. They left.',
    'It was Mr. A. Azouvi and Dr. D. Blades. They left.',
  ],
  [
    'He came. He went. He came back. He left. I am done.',
    'He came. He went. He came back. He left. I am done.',
  ],
])('formats %j', (spoken, written) => {
  expect(applyVoiceCommands(spoken, 'prose', true)).toBe(written);
});

test('breaks a long text into paragraphs of three sentences', () => {
  const sentence = `It${' goes on'.repeat(6)}.`;
  const [three, two] = [3, 2].map((count) => Array.from({ length: count }, () => sentence).join(' '));
  expect(applyVoiceCommands(`${three} ${two}`, 'prose', true)).toBe(`${three}\n\n${two}`);
});

test.each([
  'When was your last period?',
  'We have maths third period.',
  'There is no comma.',
  'She studied the Ottoman period.',
  'Add the hash browns',
  'Use the tab key, then type a colon.',
  'الكاتب بدأ فقرة جديدة',
  'Put the colon back in the title',
  'سرطان في ال colon',
  'الفريق عنده 30 نقطة.',
  'ابدأ فقرة جديدة لكل فكرة.',
  'There are polyps in the ascending colon.',
  'Cancer of the colon runs in the family',
  'Screen for lung, colon, and breast cancer.',
  'The keys for full stop, comma, and dash are worn.',
  'End it with full stop, question mark or exclamation mark.',
  'Put a backslash before a space, comma, backslash, etc.',
  'He served the full notice period',
  'The patient has a perforated colon.',
  'We stayed over a three month period.',
  'We close over the Christmas period.',
  'It was a very busy period',
  'Sales grew over the same period',
  'It was a difficult period.',
  'He came to a sudden full stop at the light.',
  'I said no, period, and he kept asking.',
  'My son drew a huge exclamation mark',
  'You have to write and sign at the bottom.',
  'Give me a full stock list.',
  'Add plus size dresses to the order.',
  'Someone put a slash.',
  'We had corned beef hash.',
  'His name is Dash.',
  'New line managers start on Monday.',
  'Number one is the rent.',
  'I live on number one Elm Street.',
  "Number one on my list is a good night's sleep.",
  'Scratch that itch and it gets worse.',
  'The second bullet point on your slide is wrong.',
  "Don't start a new line.",
  'Then start a new paragraph.',
  'Each new paragraph needs a topic.',
  'I added one new paragraph and two footnotes.',
  'Comma or no comma?',
  'Why does it add a new line every time?',
  'Next item on the agenda is the budget.',
  'Number one priority is safety.',
  'Did the dog scratch that door?',
  "We got a scratch that won't come off.",
  'The cat will always scratch that.',
  'Let me scratch that.',
  'عندي نقطة واحدة، وناقصنا نقطتين ونتأهل.',
  'المشروع ده عليه علامة استفهام كبيرة.',
  'بدأ الشاعر كل بيت في سطر جديد.',
  'الولد كل ما يكتب سطر جديد يسيب مسافة كبيرة',
  'البرنامج بينزل سطر جديد لوحده كل مرة',
  'الموظف كل ما يخلص فقرة جديدة يبعتها للمدير',
  'يضع هذا التقرير علامة استفهام كبيرة حول الجسر.',
  'كانت لحظة فاصلة',
  'هذه مرحلة فاصلة أنا متأكد',
  'بعد التعادل كسب الأهلي نقطة',
  'مفيش في البيت ولا نقطة',
  'اشرح لي الموضوع نقطة نقطة',
  'المحل بيفتح الساعة حداشر ونص',
  'نلتقي الساعة التاسعة وعشرين دقيقة',
  'الرياضة تنعش الجسم',
  'السعر بين خمسة وستة آلاف ريال',
  'خلي الشغل يروح في ستين داهية',
  'نقسم الحساب خمسين خمسين',
  'Next point is the budget',
  'We start a new paragraph whenever the speaker changes',
  'Could you scratch that spot between my shoulders',
  "I'll be there in twenty five minutes",
  'الأغنية اسمها سطر جديد',
  'لا بد من وضع علامة استفهام حول المصدر',
  'اقفل القوس قبل ما تحفظ',
  'هذه الأيام فاصلة وحاسمة',
  'افتح القوس وبعدين اكتب الرقم',
  'His quote unquote friends left.',
  'محتاجين فقرة جديدة عن الأسعار',
])('finds only words in %j', (text) => {
  expect(applyVoiceCommands(text, 'prose', true)).toBe(text);
});

test.each([
  ['bullets', 'milk, eggs, bread and butter', '- Milk\n- Eggs\n- Bread\n- Butter'],
  ['bullets', 'well, it was late, and dark', 'well, it was late, and dark'],
  ['numbered', 'first buy milk then call mom finally pay rent', '1. Buy milk\n2. Call mom\n3. Pay rent'],
  ['checklist', 'Buy milk. Call mom.', '- [ ] Buy milk.\n- [ ] Call mom.'],
  ['checklist', '- [x] one\n- [ ] two', '- [x] one\n- [ ] two'],
  ['code', 'three times four, heart emoji', '3 * 4, heart emoji'],
] as const)('lays out as %s: %j', (mode, spoken, written) => {
  expect(applyVoiceCommands(spoken, mode, true)).toBe(written);
});

test("uses the user's skin tone and emoji names", () => {
  const options = { emojiSkinTone: 'medium-dark', dictionary: [{ term: 'party parrot 🦜' }] } as const;
  const spoken = 'wave emoji no skin tone wave emoji programmer emoji party parrot emoji';
  expect(applyVoiceCommands(spoken, 'prose', true, options)).toBe('👋🏾 👋 🧑‍💻 🦜');
});

test('can be switched off', () => {
  expect(applyVoiceCommands(' a new line b ', 'prose', false)).toBe('a new line b');
  expect(applySpokenMaths('two plus two', { enabled: false }).text).toBe('two plus two');
  expect(applySpokenEmoji('fire emoji', { enabled: false })).toBe('fire emoji');
});

test('the flags turn maths off, and emoji back to the common names without tones', async () => {
  vi.stubEnv('DORVANE_FF_MATHS', 'off');
  vi.stubEnv('DORVANE_FF_EMOJI_NAMES', 'off');
  vi.resetModules();
  const flagged = await import('./voice-commands.ts');
  expect(
    flagged.applyVoiceCommands('two plus two, two wave emojis, avocado emoji', 'code', true, {
      emojiSkinTone: 'dark',
    }),
  ).toBe('two plus two, 👋👋, avocado emoji');
});
