import { describe, expect, it } from 'vitest';
import { mergeAnswer } from './merge-answer.ts';

const words = (count: number) => Array.from({ length: count }, (_, at) => `word${at}`).join(' ');

describe('a clean-up', () => {
  it.each([
    ['um, you know, we ship on friday', 'We ship on Friday.'],
    ['no, that is fine', 'That is fine.'],
    ['No no, that is fine', 'No, that is fine.'],
    ['لا لا مش عايز', 'لا، مش عايز.'],
    ["it was, I don't know, quite late", 'It was quite late.'],
    [
      'Hi sara. so the thing is we have to move the launch',
      'Hi Sara. The thing is, we have to move the launch.',
    ],
    ['Page five.', 'Page 5.'],
    ['Best regads.', 'Best regards.'],
    ["I can't weight to see you", "I can't wait to see you."],
    ['ارجوا ارسال الملف', 'أرجو إرسال الملف.'],
    ['Ok.', 'Okay.'],
    ['Okay. it is very very cold and I think that that is it', 'It is very cold, and I think that is it.'],
    ['so I was hoping maybe we should stay home', 'We should stay home.'],
    ['I think we should, I think we need another developer', 'I think we need another developer.'],
    ['send 3, no, 4 copies today', 'Send 4 copies today.'],
    ['bring the bread, no wait, the rice', 'Bring the rice.'],
    ['let us meet on tuesday no wednesday', "Let's meet on Wednesday."],
    ['هات معاك عيش، لا استنى، هات رز', 'هات معاك رز.'],
    ['we do not want alot of paint upstairs', "We don't want a lot of paint upstairs."],
    ["we can't, we can't come before monday", 'We cannot come before Monday.'],
    ['first milk second eggs', '1. Milk\n2. Eggs'],
    ['first milk then eggs and finally bread', '- Milk\n- Eggs\n- Bread'],
    ['أولا نحجز القاعة ثانيا نكلم المصور', '1. نحجز القاعة\n2. نكلم المصور'],
    ['meet me at the station I mean the airport at nine', 'Meet me at the airport at nine.'],
    ['كلم المدير اقصد المحاسب', 'كلم المحاسب.'],
    ['Send the report over. Send the report over today.', 'Send the report over today.'],
    ['يعني انا مش هقدر اجي بكره', 'أنا مش هقدر أجي بكرة.'],
    [
      'yesterday i goed to the dentist and he have taked two tooths',
      'Yesterday I went to the dentist and he took two teeth.',
    ],
    ['we was waiting for you since two hours', 'We have been waiting for you for two hours.'],
    ["we'll wh- we'll need a tent", "We'll need a tent."],
    ['give the dog two tablets sorry one tablet today', 'Give the dog one tablet today.'],
    ['ask gloria no not gloria ask henrik to come', 'Ask Henrik to come.'],
    ['i sent it on the second er on the third of june', 'I sent it on the third of June.'],
    ['الدواء في الصباح عفوا في المساء بعد الطعام', 'الدواء في المساء بعد الطعام.'],
    ['هاذا الكتاب مفيد ومفيش مفيش أحسن منه', 'هذا الكتاب مفيد، ومفيش أحسن منه.'],
    ['turn left sorry turn right at the church', 'Turn right at the church.'],
    ['ابعت الملف لأحمد آسف ابعت الملف لمنى', 'ابعت الملف لمنى.'],
    ['how much cost the parking', 'How much does the parking cost?'],
    ['me and john goes to the shop yesterday', 'John and I went to the shop yesterday.'],
    ["the childs was very happy with they're presents", 'The children were very happy with their presents.'],
    ['he is more taller then his brother', 'He is taller than his brother.'],
    ['البنات ذهبوا الى السوق مع امهم', 'البنات ذهبن إلى السوق مع أمهن.'],
    ['الكود بيطلع ايرور لما القائمه فاضيه', 'الكود بيطلع error لما القائمة فاضية.'],
  ])('may turn %j into %j', (said, answer) => {
    expect(mergeAnswer(said, answer)).toMatchObject({ text: answer, verdict: 'ok' });
  });

  it.each([
    ['the total is one thousand two hundred dollars', 'The total is $1,200.'],
    ['it starts at half past three or quarter to five', 'It starts at 3:30 or 4:45.'],
    ['my number is zero one double two nineteen ninety', 'My number is 01221990.'],
    ['it costs twelve ninety nine or thirteen fifty', 'It costs $12.99 or $13.50.'],
    ['it was minus five degrees and 2 and a half kilos', 'It was -5° and 2.5 kg.'],
    ['take b twelve every day', 'Take B12 every day.'],
    ['the code is a b 7 9 x q', 'The code is AB79XQ.'],
    ['it grew by two point five percent to one point five million', 'It grew by 2.5% to 1.5 million.'],
    [
      'العقد بقيمة ألف وخمس مئة درهم يوم التلات الساعة ستة ونص',
      'العقد بقيمة 1,500 درهم يوم الثلاثاء الساعة 6:30.',
    ],
    ['the pressure is one forty over ninety on the first of may', 'The pressure is 140/90 on May 1st.'],
    ['الخصم عشرين في المية وموعدنا في الخامس من مارس', 'الخصم 20% وموعدنا في 5 مارس.'],
  ])('may write the numbers of %j in digits', (said, answer) => {
    expect(mergeAnswer(said, answer)).toMatchObject({ text: answer, verdict: 'ok' });
  });

  it.each([
    ['I do not want it', 'I do want it.', 'I do not want it.'],
    ["I can't come on friday", 'I can come on Friday.', "I can't come on Friday."],
    ['please not the date', 'Please note the date.', 'Please not the date.'],
    ['fever no cough and no rash', 'Fever, cough and no rash.', 'Fever, no cough and no rash.'],
    ['انا تعبان، لا أقدر آجي', 'أنا تعبان، أقدر آجي.', 'أنا تعبان، لا أقدر آجي.'],
    ['لا، الثلاثاء لا يناسبني', 'الثلاثاء لا يناسبني.', 'لا، الثلاثاء لا يناسبني.'],
    [
      'the dose is 50 milligrams a day',
      'The dose is 15 milligrams a day.',
      'The dose is 50 milligrams a day.',
    ],
    [
      'add one and a half cups of sugar and bake it at 180 degrees',
      'Add 1½ cups of sugar and bake it at 180°C.',
      'Add one and a half cups of sugar and bake it at 180 degrees.',
    ],
    ['the A100 costs more', 'The A10 costs more.', 'The A100 costs more.'],
    [
      'send the keys to martin before noon',
      'Send the keys to Robert before noon.',
      'Send the keys to Martin before noon.',
    ],
    [
      'They left at noon. There is dust everywhere. I want them to pay for the cleaning.',
      'There is dust everywhere, and I want them to pay.',
      'They left at noon. There is dust everywhere. I want them to pay for the cleaning.',
    ],
    ['I saw Mona at the office today', 'I saw Mina at the office today.', 'I saw Mona at the office today.'],
    ['tell helen about the lease', 'Tell Ellen about the lease.', 'Tell Helen about the lease.'],
    ['قابلت عمر في المكتب امبارح', 'قابلت عمرو في المكتب امبارح.', 'قابلت عمر في المكتب امبارح.'],
    ['it grew by twenty five percent', 'It grew by 2.5 percent.', 'It grew by twenty five percent.'],
    ['حدد المدير موعد الاجتماع', 'حد المدير موعد الاجتماع.', 'حدد المدير موعد الاجتماع.'],
    ['سنقرر موعد السفر مع المدير غدا', 'سنقر موعد السفر مع المدير غدا.', 'سنقرر موعد السفر مع المدير غدا.'],
    ['order the shirt in XXXL please', 'Order the shirt in XXL please.', 'Order the shirt in XXXL please.'],
    ['سافرت إلى المملكة أمس', 'سافرت إلى الملكة أمس.', 'سافرت إلى المملكة أمس.'],
    ['هي تتابع الأخبار اليوم', 'هي تابع الأخبار اليوم.', 'هي تتابع الأخبار اليوم.'],
    ['رأيت وجهه في المرآة', 'رأيت وجه في المرآة.', 'رأيت وجهه في المرآة.'],
    [
      'the train from cairo to luxor is late',
      'The train to Cairo from Luxor is late.',
      'The train from Cairo to Luxor is late.',
    ],
    [
      'send the report to the team today',
      'Please send the report to the team today.',
      'Send the report to the team today.',
    ],
    [
      'I think we should move the launch to next week because the website is not ready',
      'We should move the launch to next week because the website is ready.',
      'I think we should move the launch to next week because the website is not ready.',
    ],
    [
      'my sister Mona and her husband come to the party on friday',
      'Her husband comes to the party on Friday.',
      'My sister Mona and her husband come to the party on Friday.',
    ],
    ['he has nothing to say', 'He has anything to say.', 'He has nothing to say.'],
    ['bring more water and bread', 'Bring water and bread.', 'Bring more water and bread.'],
    ['buy the milk sorry I forgot the list', 'I forgot the list.', 'Buy the milk sorry I forgot the list.'],
    [
      'Can you send it by Friday? Thanks.',
      'Can you send it by Friday?',
      'Can you send it by Friday? Thanks.',
    ],
    [
      'Please confirm it by tomorrow, thanks.',
      'Please confirm it by tomorrow.',
      'Please confirm it by tomorrow, thanks.',
    ],
    ['Yeah. call me when you are home', 'Call me when you are home.', 'Yeah. Call me when you are home.'],
    ['No. we agreed on ten', 'We agreed on ten.', 'No. We agreed on ten.'],
    ['see you at noon', 'Here is the text:\n\nSee you at noon.\n\nBest regards,\nAlex', 'See you at noon.'],
    ['run \u0002L0\u0003 in the folder', 'Run L0 in the folder.', 'Run \u0002L0\u0003 in the folder.'],
    [
      'first wash the car then feed the dog then call mum',
      '1. Wash the car\n2. Feed the dog',
      '1. Wash the car\n2. Feed the dog then call mum',
    ],
    [
      'the bus is late. um I will walk uh home. see you',
      'The bus is late. See you.',
      'The bus is late. I will walk uh home. See you.',
    ],
    ['Tom left, I mean, he was tired', 'He was tired.', 'Tom left, I mean, he was tired.'],
    [
      'we leave at six we eat on the way and we arrive by ten',
      'We leave at six, eat on the way, and arrive by ten.',
      'We leave at six, we eat on the way, and we arrive by ten.',
    ],
    ['The food was so so.', 'The food was so.', 'The food was so so.'],
    ['It is a win win situation.', 'It is a win situation.', 'It is a win win situation.'],
    ['Um Ahmed is coming tonight.', 'Ahmed is coming tonight.', 'Um Ahmed is coming tonight.'],
    ['المدير اسمه محمد محمد السيد.', 'المدير اسمه محمد السيد.', 'المدير اسمه محمد محمد السيد.'],
    [
      'the parcel came. the box was wet. send a new one',
      'The parcel came. Send a new one.',
      'The parcel came. The box was wet. Send a new one.',
    ],
    [
      'call nadia about the lease and ask for a copy',
      'Call Nadia about the lease.',
      'Call Nadia about the lease and ask for a copy.',
    ],
    ['the train is late so don’t wait for me', 'The train is late.', 'The train is late. Don’t wait for me.'],
  ])('gets back what it lost of %j', (said, answer, text) => {
    expect(mergeAnswer(said, answer)).toMatchObject({ text, verdict: 'restored' });
  });

  it.each([
    ['what is the capital of norway', 'The capital of Norway is Oslo.'],
    ['john hit mary and tom left', 'John hit Tom and Mary left.'],
    ['how do I reset my password', 'To reset your password, open the settings.'],
    ['what is this', words(1501)],
    ['what is this', '.'],
  ])('is refused when it turns %j into something else', (said, answer) => {
    expect(mergeAnswer(said, answer)).toMatchObject({ text: said, verdict: 'refused' });
  });

  it('may put a mis-hearing right by a vocabulary', () => {
    const [said, answer] = ['open the door vane page for me', 'Open the Dorvane page for me.'];
    expect(mergeAnswer(said, answer, { vocabulary: ['Dorvane'] })).toMatchObject({ text: answer });
    const names = ['Chat with Ellen Okoro'];
    expect(mergeAnswer('tell helen', 'Tell Ellen.', { names })).toMatchObject({ text: 'Tell Ellen.' });
  });

  it.each([
    ['hello', ' ', 'hello', 'nothing to compare'],
    ['...', '…', '…', 'no words to compare'],
    [words(1501), words(1400), words(1400), 'too long to check'],
  ])('is not checked when there is too little or too much (%#)', (said, answer, text, why) => {
    expect(mergeAnswer(said, answer)).toMatchObject({ text, verdict: 'ok', why });
  });
});

it('lets a proofreader add grammar words and drop an idle preposition, an editor change forms and places, and either add what is allowed', () => {
  const verdict = (said: string, answer: string, options = {}) => mergeAnswer(said, answer, options).verdict;
  const grammar = ['he going store now', 'He is going to their store now.'] as const;
  expect([verdict(...grammar), verdict(...grammar, { grammar: true })]).toEqual(['restored', 'ok']);
  const idle = ['we discussed about the budget', 'We discussed the budget.'] as const;
  expect([verdict(...idle), verdict(...idle, { grammar: true })]).toEqual(['restored', 'ok']);
  const edit = [
    'we want to deliver and we test the report',
    'Testing reports, delivering quickly is what we want.',
  ] as const;
  expect([verdict(...edit), verdict(...edit, { editor: true, grammar: true })]).toEqual(['refused', 'ok']);
  const allowed = new Set(['kindly', 'early']);
  expect(verdict('send it today', 'Kindly send it early today.', { allowed })).toBe('ok');
});

it('takes misspelt days, numbers and negations of typed text for what they were meant to be, but no name', () => {
  const proofread = (said: string, answer: string) => mergeAnswer(said, answer, { grammar: true }).text;
  const [typed, corrected] = [
    'he dosent come on Wensday and nevr pays the sevn pounds',
    "He doesn't come on Wednesday and never pays the seven pounds.",
  ];
  expect(proofread(typed, corrected)).toBe(corrected);
  for (const [said, answer] of [
    ['وصل الضيفف متأخررا إلى المحططة', 'وصل الضيف متأخرًا إلى المحطة.'],
    ['هذهه النشرةة ليسست جديدةة جدااا', 'هذه النشرة ليست جديدة جدًا.'],
  ] as const)
    expect(proofread(said, answer)).toBe(answer);
  expect(proofread('I saw Frida and Sven at noon', 'I saw Friday and seven at noon.')).toContain(
    'Frida and Sven',
  );
  expect(proofread('please note the date', 'Please not the date.')).toBe('Please note the date.');
  expect(mergeAnswer('ask sven to come', 'Ask seven to come.').text).toBe('Ask sven to come.');
});
