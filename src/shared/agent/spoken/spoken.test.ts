import { describe, expect, it } from 'vitest';
import type { AgentPhase } from '../run.ts';
import { continuesConversation } from './continuation.ts';
import { readSpokenCue, routeSpoken } from './route.ts';
import { readStudyCue } from './study-cue.ts';

const INVOICES = { task: 'find the March invoices', result: 'Three are unpaid.' };

it.each([
  ['send it to finance', true],
  ['and the other one please', true],
  ['email accounting about unpaid bills', true],
  ['perhaps a little later in the week', true],
  ['ابعت ده لسارة من فضلك حالا', true],
  ['order two', true],
  ['book for Friday', true],
  ['okay book me a hotel', true],
  ['طيب احجزلي فندق', true],
  ['play music', false],
  ['call Sam', false],
  ['احجزلي فندق', false],
  ['صحيني بكرة', false],
  ['what time is it', false],
  ['please open the garage door', false],
  ['new task', false],
  [' ', false],
])('%j continues the conversation: %s', (sentence, continues) => {
  expect(continuesConversation(sentence, INVOICES)).toBe(continues);
});

it.each([
  ['احجزلي طيارة لدبي يوم الخميس الجاي', false],
  ['صحيني بكرة الساعة سبعة الصبح', false],
  ['فكرني كمان ساعة أكلم المدرسة', false],
  ['ذكريني كمان خمس دقايق أشوف الأكل', false],
  ['لا تخليني أنسى أتصل على البنك', false],
  ['Okay, call Sam', false],
  ['وقف الأغنية دي', false],
  ['الساعة كام في نيويورك؟', false],
  ["While you're at that, what's twelve times fifteen?", false],
  ["And mail Karim that I'll be late", false],
  ['وابعت إيميل لكريم إني هتأخر', false],
  ['Create a folder for the invoices', false],
  ['اعمل فولدر للفواتير', false],
  ['وانت بتدور شغل لي أم كلثوم', false],
  ['ما عاصمة كازاخستان؟', false],
  ['وبالمرة شوف لي الجو في إسكندرية بكرة', false],
  ['وشغل لي فيروز', false],
  ['وكمان شوفلي الجو بكرة في اسكندرية', false],
  ['سؤال على الماشي، كام يوم فاضل على رمضان؟', false],
  ['فاضل كام صفحة؟', true],
  ['ممكن تشوف لي سعر الدولار', false],
  ['وقف الأغنية اللي شغالة دي.', false],
  ['صحيح هي الساعة كام في لندن دلوقتي', false],
  ['وعلى طاري الشغل ذكرني اكلم هند الساعة ثلاث', false],
  ['كم باقي على صلاة الظهر', false],
  ['شغلي حاجة لفيروز على ما تخلص', false],
  ['رسل لأبوي إني وصلت', false],
  ['ابعث لأخوي اللوكيشن', false],
  ['ابعت النتيجة لأخويا لما تخلص', true],
  ['هات الريموت يا عمر', true],
  ['باقي كام صفحة', true],
  ['ضيف صفحة عن الأسعار', true],
  ['Add another slide about prices', true],
  ['سيبك من الموضوع ده خلاص', true],
  ['ايه كذا مضبوط استمر', true],
  ['وحط الفيديوهات في فولدر تاني', true],
  ['هو الجو عامل إيه بكرة في إسكندرية', false],
  ['Email Karim the list', true],
  ['وخليه بالإنجليزي', true],
  ['ابعته لمنى لما تخلص', true],
  ['زود جدول في الآخر', true],
  ['translate to French', true],
  ["Oh, and make sure there's a summary", true],
  ['Forget it, I found it.', true],
  ['وصلت لفين؟', true],
  ['what are you doing?', true],
  ["What's going on?", true],
  ['How long will this take?', true],
  ["What's the status of my parcel?", false],
])('%j is said to a summary that is being written: %s', (sentence, continues) => {
  expect(continuesConversation(sentence, { task: 'لخص تقرير المبيعات', result: '' })).toBe(continues);
});

describe('routing', () => {
  const desk = (...phases: AgentPhase[]) =>
    phases.map((phase, index) => ({ id: `r${index}`, phase, ...INVOICES, error: null, taskId: null }));
  const SCHEDULED = desk('done').map((run) => ({ ...run, taskId: 'routine' }));
  const about = { sentence: 'send it to finance' };

  it.each<[string, Parameters<typeof routeSpoken>, string]>([
    ['an empty desk', [[], null, false, about], 'new'],
    [
      'the conversation whose card has gone',
      [[], null, false, { ...about, recent: { id: 'old', ...INVOICES } }],
      'follow old',
    ],
    ['the run that was spoken to', [desk('ask', 'acting'), 'r1'], 'steer r1'],
    ['the only question, before anything else', [desk('confirm', 'ask'), 'gone', true, about], 'answer r1'],
    ['two questions', [desk('ask', 'ask')], 'new'],
    ['two questions and the cue', [desk('ask', 'ask'), null, true], 'follow r0'],
    ['a finished run that is referred to', [desk('error'), null, false, about], 'follow r0'],
    [
      'something unrelated',
      [desk('acting'), null, false, { sentence: 'please open the garage door' }],
      'new',
    ],
    [
      'a word of a run',
      [desk('done'), null, false, { sentence: 'Which invoices do I have open?' }],
      'follow r0',
    ],
    [
      'a word of a scheduled run',
      [SCHEDULED, null, false, { sentence: 'Which invoices do I have open?' }],
      'new',
    ],
    ['a scheduled run that is pointed at', [SCHEDULED, null, false, about], 'follow r0'],
    ['an idle run', [desk('idle'), null, false, about], 'new'],
  ])('%s', (_name, args, route) => {
    expect(Object.values(routeSpoken(...args)).join(' ')).toBe(route);
  });
});

it.each([
  ['follow up', false, 'follow up'],
  ['Follow-up on the invoice: send it', true, 'the invoice: send it'],
  ['okay so, as a follow up, total them', true, 'total them'],
  ['follow upstream changes', false, 'follow upstream changes'],
])('the cue in %j', (words, followUp, text) => {
  expect(readSpokenCue(words)).toEqual({ followUp, text });
});

it.each([
  ['study mode', false, { topic: '', cue: 'study mode' }],
  ['okay, teacher mode: about fractions', false, { topic: 'fractions', cue: 'teacher mode' }],
  ["let's do algebra, study mode", false, { topic: 'algebra', cue: 'study mode' }],
  ['teach me about volcanoes', true, { topic: 'volcanoes', cue: 'teach me about' }],
  ['teach me about volcanoes', false, null],
  ['study mode is a nice feature', true, null],
])('the study cue in %j (addressed: %s)', (words, addressed, cue) => {
  expect(readStudyCue(words, { addressed })).toEqual(cue);
});
