import { expect, test } from 'vitest';
import { collapseRepeatedRuns } from './repeats.ts';
import { tidyText } from './tidy-text.ts';

test.each([
  ['um, so I think the the plan is fine', 'So I think the plan is fine'],
  ['So, I was, like, tired, you know.', 'I was tired.'],
  ['So, okay, we should, I mean, leave at five', 'We should leave at five'],
  ["Okay. Let's go, um, if it rains, well, we wait", "Let's go if it rains, we wait"],
  ['Ah yes that works', 'Yes that works'],
  ["I'm fine, well, so ask Tom, uh, Sara and Ali", "I'm fine, so ask Tom, Sara and Ali"],
  ['What do you mean, like, forever? I like you, you know.', 'What do you mean forever? I like you.'],
  ['احنا، اه، محتاجين أسبوع', 'احنا محتاجين أسبوع'],
  ['the plan plan is good', 'The plan is good'],
  ['I, I, I wanted to ask about the, the rent.', 'I wanted to ask about the rent.'],
  ['I wa I wanted to ask.', 'I wanted to ask.'],
  ['My brother, my brother called called us', 'My brother called us'],
  ['المريض المريض تعبان', 'المريض تعبان'],
  ["I, uh, I'm not sure. Forget it, it's fine.", "I'm not sure. Forget it, it's fine."],
  ['Uh— I think so. Ehm, not yet.', 'I think so. Not yet.'],
  ['انا بدي اا اسألك', 'انا بدي اسألك'],
  [
    "I-I don't know. W-what? It was so-so, like the t-test.",
    "I don't know. What? It was so-so, like the t-test.",
  ],
  ['I want a... a coffee. No... no, thanks.', 'I want a coffee. No... no, thanks.'],
  ["I'll be, uh, late, and, um, hungry.", "I'll be late, and hungry."],
  ['Hmm. I I agree, mm-hmm, we had had enough uh.', 'I agree, we had had enough.'],
  ['Is it done, um?', 'Is it done?'],
  ['we need more time, we need more time and', 'We need more time and'],
  ['first\n\nsecond', 'First second'],
  ['اممم انا انا رايح ااا، الشغل', 'انا رايح الشغل'],
  ['New York is is far, err, on the side, you know?', 'New York is far on the side, you know?'],
  ['هو هو البنك بيقفل إمتى؟', 'هو البنك بيقفل إمتى؟'],
  ['um هنعمل ال ال meeting بكره', 'هنعمل ال meeting بكره'],
  ['It is in the login, uh, in the logout', 'It is in the login, in the logout'],
  ['Give 5 milligrams, uh, 10 milligrams', 'Give 5 milligrams, 10 milligrams'],
  ['Patient denies fever, uh, chills or weight loss.', 'Patient denies fever, chills or weight loss.'],
  ['We need milk, um, eggs, and, uh, flour.', 'We need milk, eggs, and flour.'],
  ['She took the red, um, bag, and left.', 'She took the red bag, and left.'],
  ['Bring two forms, um, a photo, bread, uh, and milk.', 'Bring two forms, a photo, bread, and milk.'],
  ['My boss, uh, who lives in Leeds, is here.', 'My boss, who lives in Leeds, is here.'],
  [
    'Lungs are clear, uh, heart sounds are normal, um, no fever',
    'Lungs are clear, heart sounds are normal, no fever',
  ],
  [
    'We found, uh, no reason, so the problem is, um, the server is down',
    'We found no reason, so the problem is the server is down',
  ],
  ['ده ده اللي قلتلك عليه', 'ده اللي قلتلك عليه'],
  ['He sat down, uh, but she left the room, um, in tears.', 'He sat down, but she left the room in tears.'],
  ['أعطي المريض أعطي المريض جرعة واحدة', 'أعطي المريض جرعة واحدة'],
  ['تناول المريض، آآآ، قرصين', 'تناول المريض قرصين'],
  ['Tell Priya the, that the lift is fixed', 'Tell Priya that the lift is fixed'],
  ['She lives in, um, in Cairo.', 'She lives in Cairo.'],
  ['We meet at 3 p.m. So, be on time.', 'We meet at 3 p.m. Be on time.'],
  ['I had the fish, um, no, the soup.', 'I had the fish, no, the soup.'],
  ['Meet me at five, um, I mean, at six.', 'Meet me at six.'],
  ['كتبت لي، اممم، كتبت لي نقط للعين.', 'كتبت لي نقط للعين.'],
  ['I I think we should, we should wait', 'I think we should wait'],
  ['إحنا هن إحنا هنسلم الشقة', 'إحنا هنسلم الشقة'],
  ['ال ال الميزانية خلصت', 'الميزانية خلصت'],
  ['You you can if it it rains', 'You can if it rains'],
  ['So I think, uh, we should postpone', 'So I think we should postpone'],
  ['يرجى يرجى إرفاق الصورة', 'يرجى إرفاق الصورة'],
  ['بس أنا، أنا مش فاهم', 'بس أنا مش فاهم'],
  ['The the boiler man is is coming', 'The boiler man is coming'],
  ['It was was amazing', 'It was amazing'],
  ['Can you, can you bring the charger?', 'Can you bring the charger?'],
  ["It's, it's late, and there's, there's no bus", "It's late, and there's no bus"],
  ['Let me, let me check. Is there, is there any milk?', 'Let me check. Is there any milk?'],
  ['Do you, like, want to come?', 'Do you want to come?'],
])('takes the fillers out of %j', (spoken, text) => {
  expect(tidyText(spoken, { removeFillers: true })).toEqual({ text, changed: ['removed filler words'] });
});

test.each([
  'Dial 5 5 5, then five five five',
  'Hey, you, you there by the door',
  'I told you you could log in in the morning',
  "I'll pass this on on Monday, but he gave in in the end",
  "I bought it it's great",
  'One two three one two three',
  'الرقم ٥ ٥ ٥ خمسة خمسة',
  'A 5 mm gap, a ten ohm load, to err on the side of caution',
  'لا لا مش كده',
  'شوية شوية هتتعلم',
  'الجو حلو جدا جدا',
  'Spell A N N A at 9 a.m. today in the ER',
  'The call is at 6 p.m. now, not at 5, near 12 Main St. in Leeds',
  'https://example.com/docs has it',
  'She has a Ph.D. in physics, is 6 ft. tall and drinks 16 oz. of tea',
  'iPhone users edit the .env file',
  "You're coming, right?",
  "Right now, I'm in a meeting.",
  'She said, okay.',
  'I was like, okay, let us go.',
  'Press, hold, release, press, hold, release.',
  'Oh, he is, is he?',
  'What happened happened.',
  'Yeah. Call me.',
  'Right, left, then right again.',
  'Uh-huh, that is true.',
  'What are you looking for for her birthday?',
  "I need this, like, and that. He's a teacher, I mean, a doctor",
  'We should, I mean, we could wait. It is good, I mean, really good.',
  'Is it done? Okay. Let me know.',
  'Run the tests, run the tests again, and then merge. Well well well, look at that.',
  'It was a long long day, so we waited and waited, and from time to time to the door we went',
  'Er is the German word for he.',
  'Uh huh, and uh oh, my cousin studies at UM in Michigan',
  'The food was so so, but it was a win win for Duran Duran',
  'What it is is a waste',
  'We are number one, we are number one!',
  'How old he is is none of your business',
  'How old is he, is he ten?',
  'Well, well, look who is here.',
  'من من الطلاب حضر؟',
  'Where are you? Where are you going?',
  "No, I don't, don't worry. New York New York, Mohamed Mohamed, bye bye",
  'The way it is is fine by me',
  'He gave an um and an ah and said nothing',
  'Um Ahmed said "um" twice',
  'أحمد محمد محمد علي يحب كأس أمم أفريقيا',
  'راجعت العقد بندا بندا، كده كده',
  'الكلام هو هو ما اتغيرش',
  'الكلام ده ده كلامك، وهو هو نفس الراجل اسمه علي علي حسن',
  'To err is human, eh?',
  'Open your mouth and say ah.',
  'أمم كثيرة سبقتنا',
  'Mr. and Mrs. Smith like the U.S. economy, dot dot dot',
  'I love you, I love you, I love you.',
  'Postcode S W 1 A 2 A A',
])('finds no filler in %j', (text) => {
  expect(tidyText(text, { removeFillers: true })).toEqual({ text, changed: [] });
});

test('German words are not English hesitations', () => {
  expect(tidyText('Er kommt um acht', { removeFillers: true, language: 'de' }).text).toBe('Er kommt um acht');
  for (const language of ['en-US', 'und'])
    expect(tidyText('We meet um at eight', { removeFillers: true, language }).text).toBe('We meet at eight');
});

test.each([
  ['donâ€™t', 'don’t', ['encoding']],
  ['naÃƒÂ¯ve', 'naïve', ['encoding']],
  ['donâ€™t 👍', 'donâ€™t 👍', []],
  ['One.\r\nTwo\u0007.', 'One.\nTwo.', ['line-endings', 'control-characters']],
  ['a\u200Db\u200B\u00A0c', 'ab c', ['invisible-characters', 'non-breaking-spaces']],
  ['👩🏽‍💻 ❤️‍🔥 می\u200Cخواهم क्\u200Dष', '👩🏽‍💻 ❤️‍🔥 می\u200Cخواهم क्\u200Dष', []],
  [
    'This is a long \nsentence about a com-\nputer.',
    'This is a long sentence about a computer.',
    ['trailing-space', 'unwrapped-2-lines'],
  ],
  ['milk\ntwo eggs\nbread', 'milk\ntwo eggs\nbread', []],
  ['A list:\n- one\n- two\nDone.\nnext', 'A list:\n- one\n- two\nDone.\nnext', []],
  ['  a  b ,\n\n\n\nc', '  a b,\n\nc', ['repeated-spaces', 'space-before-punctuation', 'blank-lines']],
  ['', '', []],
])('tidies %j', (given, text, changed) => {
  expect(tidyText(given)).toEqual({ text, changed });
});

test.each([
  ['We need more time, we need more time.', 'We need more time.'],
  ["It's in the in the top drawer.", "It's in the top drawer."],
  ['So the plan is, the plan is that we leave at six.', 'So the plan is that we leave at six.'],
  ['If you if you see him tell him.', 'If you see him tell him.'],
  ['أنا كنت أنا كنت عايز أسألك عن الإيجار.', 'أنا كنت عايز أسألك عن الإيجار.'],
  ['نود أن نود أن نشكركم.', 'نود أن نشكركم.'],
  ['المعمل بقى في في في الدور الأرضي.', 'المعمل بقى في الدور الأرضي.'],
  ['That that would help.', 'That would help.'],
  ['Okay, you, you can keep it. What, what time is it?', 'You can keep it. What time is it?'],
  ['اه، أنا، أنا بعتلك العنوان.', 'اه، أنا بعتلك العنوان.'],
  ["The, the test fails, but she can't, she can't fix it.", "The test fails, but she can't fix it."],
  ['Um, um, the attachment was missing.', 'The attachment was missing.'],
  ['Dear Ms. Lindqvist, um, thank you.', 'Dear Ms. Lindqvist, thank you.'],
  ['أود، أود أن أشكركم على، آآ، على تعاونكم.', 'أود أن أشكركم على تعاونكم.'],
  ['بدي اممم بدي كيلو بندورة.', 'بدي كيلو بندورة.'],
  ['Whoever that was was very polite.'],
  ['I think that that would help.'],
  ['You said um far too often.'],
  ['You and you and you, come here.'],
  ['Row the boat, row the boat. Row the boat, row the boat.', 'Row the boat. Row the boat.'],
  ['As far as I know I know nothing.'],
  ['My my, how time flies.'],
  ['إن شاء الله إن شاء الله خير.'],
  ['كل يوم كل يوم نفس الموضوع.'],
  ['لازم لازم تيجي الفرح.'],
  ['شو في في الشنطة؟'],
  ['ما كان كان لمصلحتك.'],
])('where a clause was begun again, %j is said once', (said, meant = said) => {
  expect(tidyText(said, { removeFillers: true }).text).toBe(meant);
});

test('a repeated run needs two words of substance, and no clause that ends between its copies', () => {
  expect(collapseRepeatedRuns('we should go we should go now').removed).toEqual([]);
  expect(collapseRepeatedRuns('Not the yellow pipe, the yellow pipe is gas!').removed).toEqual([]);
  expect(collapseRepeatedRuns('we should leave We should leave.')).toEqual({
    text: 'we should leave.',
    removed: ['We should leave.'],
  });
});
