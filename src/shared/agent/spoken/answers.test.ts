import { expect, test } from 'vitest';
import { interjectionKind, interrupts, onlySteers, spokenAnswer } from './answers.ts';

const SEND = 'Send this to Sara?';
const CANCEL = 'Cancel the appointment with the dentist?';
const DELETE = 'حذف 14 ملفًا؟';

test.each([
  ['Yep, go ahead', SEND, 'yes'],
  ['OK, keep going please', SEND, 'yes'],
  ['No, no, that’s perfect, send it.', SEND, 'yes'],
  ['No thanks', SEND, 'no'],
  ['Maybe later', SEND, 'no'],
  ['Of course not!', SEND, 'no'],
  ['Yes. No, actually, bin it.', SEND, 'no'],
  ['No, stop!', SEND, 'stop'],
  ["Leave it, I'll ring him myself", SEND, 'stop'],
  ['Hold on a second', SEND, 'wait'],
  ['أيوة', SEND, 'yes'],
  ['آاااه، ابعتها', SEND, 'yes'],
  ['ماشي يا باشا توكل على الله', SEND, 'yes'],
  ["I don't see why not", SEND, 'yes'],
  ['لا بأس، أرسلها', SEND, 'yes'],
  ['وماله', SEND, 'yes'],
  ['Good God, not to her!', SEND, 'no'],
  ['لا حبيبي، مو هلق', SEND, 'no'],
  ['لا يا عم غالي أوي', SEND, 'no'],
  ['إي أكيد ابعتن', SEND, 'yes'],
  ['لا تبعتها، بطلت.', SEND, 'no'],
  ['كلا اتركه كما هو', DELETE, 'no'],
  ['لا انا لسه ما خلصت', SEND, 'no'],
  ['ماشي الحال، بعتيهن', SEND, 'yes'],
  ['لأ شو عم تعمل', DELETE, 'no'],
  ['لا لسه محتاجهم', DELETE, 'no'],
  ['لا ابعتها لسعاد', SEND, null],
  ['لا خليها لستة', SEND, null],
  ['لا انا قصدي سارة التانية', SEND, null],
  ['No, I meant the other Sara', SEND, null],
  ['خلصني وابعتها', SEND, 'yes'],
  ['Yeah, right', SEND, null],
  ['It works!', SEND, null],
  ['ما تبعتهاش', SEND, 'no'],
  ['لأ، شكرًا', SEND, 'no'],
  ['👍🏽', SEND, 'yes'],
  ['ماشي يا سيدي، ابعتها وخلاص', SEND, 'yes'],
  // To a question that asks to cancel, "cancel it" is no "no".
  ['تمام موافق عليها', SEND, 'yes'],
  ['يا لهوي لأ طبعا', SEND, 'no'],
  ['إي أكيد، الغيه', CANCEL, 'yes'],
  ['Yes, cancel it', CANCEL, 'yes'],
  ["No, don't cancel it", CANCEL, 'no'],
  ['cancel', CANCEL, null],
  ['Cancel it', SEND, 'no'],
  // What names another act than the question, or more than a yes, is none.
  ['Delete them all', DELETE, 'yes'],
  ['امسحهم، مش عايزهم', DELETE, 'yes'],
  ['مش عايزهم', SEND, 'no'],
  ['Delete them all', SEND, null],
  ['yes but use the other file', SEND, null],
  ['Yes, darling, it is in the fridge', SEND, null],
  ['أيوه يا ماما جاي أهو', SEND, null],
  ['Send it to Sara Lind', SEND, null],
  ['No, that is fine', SEND, null],
  ['Never mind, carry on', SEND, null],
  ['Yes?', SEND, null],
  ['نعم؟', SEND, null],
  // "Yes" or "postpone": mostly written alike.
  ['أجل', DELETE, null],
  ['أجّل', DELETE, null],
  ['thanks', SEND, null],
  ['', SEND, null],
])('"%s" answers "%s" with %s', (words, question, answer) => {
  expect(spokenAnswer(words, question)).toBe(answer);
});

test.each([
  ['yes', 'keep-going'],
  ['لا توقف، كمل', 'keep-going'],
  ['لا توقف، كفي', 'keep-going'],
  ['ماشي، كفي', 'keep-going'],
  ['كمل كمل، لا توقف', 'keep-going'],
  ['كفي كفي ما توقف', 'keep-going'],
  ['لا، توقف', 'stop'],
  ['لا مش الملف ده وقف', 'stop'],
  ['وقف يا ابني هتبوظ الدنيا', 'stop'],
  ['وقف ده مش الملف الصح', 'stop'],
  ['لا تكمل', 'stop'],
  ['Never mind, carry on', 'keep-going'],
  ['تمام', 'thanks'],
  ['Thanks, Dor Vane', 'thanks'],
  ['Stop, stop!', 'stop'],
  ['You’re mailing the wrong one! Stop that!', 'stop'],
  ["Stop stop you're deleting it", 'stop'],
  ['استنى ثانية', 'stop'],
  ['خلاص مش مسافر، سيبك من الموضوع', 'stop'],
  ['خلاص ما عاد أبيها', 'stop'],
  ['خلص اتركها ما بدي ياها', 'stop'],
  ['خلاص، كمل', 'keep-going'],
  ['اتركه عنك، أنا بكمله', 'stop'],
  ["I'll do it myself", 'stop'],
  ['Stop right now!', 'stop'],
  ['Okay, cancel the task', 'stop'],
  ['Stop searching please', 'stop'],
  ["Don't bother", 'stop'],
  ['Stop using the old figures', 'steer'],
  ['wait, use the other file', 'steer'],
  ['thanks, now open the report', 'steer'],
  ["The bus doesn't stop there any more", 'steer'],
  ['اقف لحد ما أرجع', 'stop'],
  ['كفي كفي، ما في مشكلة', 'keep-going'],
  ['وقف الأغنية دي', 'steer'],
  ['خلاص سيبه أنا هكتبه بنفسي', 'stop'],
  ['وقف يا أسطى هنا على جنب', 'steer'],
  ['وقف عند البقالة وجب معك حليب', 'steer'],
  ['توقف عند هذا الحد', 'stop'],
  ['ألغِ ما تفعله، لم أعد أحتاج إليه', 'stop'],
  ['خلص ما بقا بدي ياه', 'stop'],
  ['Hey Dorvane, send it!', 'steer'],
])('"%s" is to an agent at work a remark of the kind %s', (words, kind) => {
  expect(interjectionKind(words)).toBe(kind);
});

test('words that only steer are told from a request', () => {
  const steering = ['Stop.', 'No, wait', 'cancel', 'Never mind', 'توقف', 'انتظر لحظة', 'إلغاء', 'خلاص'];
  expect(steering.filter((words) => !onlySteers(words))).toEqual([]);
  const others = [
    'no',
    'continue',
    'stop the music',
    'never mind, carry on',
    'وقف الأغنية',
    'wait, call Omar',
  ];
  expect(others.filter(onlySteers)).toEqual([]);
});

test('what is being done is broken off by "wait" as well', () => {
  const breaksOff = ['stop', 'wait, use the other file', 'No, stop sending those!'];
  expect(breaksOff.filter((words) => !interrupts(words))).toEqual([]);
  expect(['use the other file', 'go on', "don't stop searching"].filter(interrupts)).toEqual([]);
});
