import { describe, expect, it } from 'vitest';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { asksAboutScreen, looksScheduled } from './cues.ts';
import { confirmDraft, draftFrom } from './draft.ts';
import { splitSteps } from './steps.ts';

describe('a sentence', () => {
  it.each([
    ['every Monday at 9 send the report', true],
    ['every weekday at 8 send me the news', true],
    ['every thirty minutes check the mail', true],
    ['every other day tidy my downloads', true],
    ['check the mail twice a day', true],
    ['كل يوم الساعة ٨ شوف الايميل', true],
    ['فكرني كل يوم اشرب مية', false],
    ['خلي تذكير البنك بعد بكرة الساعة تسعة', false],
    ['send every report of this week', false],
    ['tomorrow at 5 pm check the delivery', true],
    ['add this to the jobs tomorrow at 5', true],
    ['please check the delivery tomorrow', true],
    ["I'm away. Send the report tomorrow at 9", true],
    ['Make a backup of my documents tonight at 11', true],
    ['Write the report for Sam tomorrow at 9', true],
    ['Order a taxi for tomorrow at 6', true],
    ['Tell Karim tomorrow at 10 that the pool is open', true],
    ['Which bus gets me to the airport tomorrow at 6', false],
    ['ابعتي التقرير لسارة بكرة الساعة تسعة', true],
    ['بكرة الساعة 5 شوف الطلب', true],
    ['غدًا في التاسعة أرسل التقرير', true],
    ['ذكّرني غدًا الساعة 9 أن أتصل بأحمد', false],
    ['كل صباح لخص لي الأخبار', true],
    ['schedule a meeting with Sam every Monday', false],
    ['remind me tomorrow at 5', false],
    ['what is the weather tomorrow', false],
    ['reply to every email', false],
    [
      'Please write a letter to my landlord about the damp.\n\nRepairs by tomorrow at 9, rent every month',
      false,
    ],
    ['Write a note to the neighbours: the water is off tomorrow at 9', false],
    ['Make a video that says "Tomorrow at 9, free boxing"', false],
    ['Make a trailer for our play, it is on Thursday at 7 pm', false],
    ['Put a card at the end of the video: Free lesson, Saturday 9 January, 10 am', false],
    ['A video for our shop. We are Fern Flowers: Tuesday to Friday 9 to 6, Saturday 9 to 2', false],
    ['محتاج فيديو بمواعيد رمضان: من السبت للخميس من ١٠ الصبح لـ ٤ العصر', false],
    ["Make an invitation to Leo's party, on Saturday at 3", false],
    ['اعمللي فيديو دعوة لعيد ميلاد بنتي، يوم الجمعة الساعة ٥ العصر', false],
    ['This is for you: send me the news every day at 8', true],
    ['Good morning,\n\nsend me the news every day', true],
    ['please stop sending me the news every morning', false],
    ['no, make that every day at 9', false],
    ['make the reminder weekly', false],
    ["don't forget to send the report every Friday", true],
  ])('"%s" may be for later, which the model then tells: %s', (text, expected) => {
    expect(looksScheduled(text)).toBe(expected);
  });

  it('is a question by its end or by its first word', () => {
    const sentences = ['this runs daily?', 'what runs daily', 'هل ده شغال', 'island tours daily', 'هلال'];
    expect(sentences.map(asksAboutScreen)).toEqual([true, true, true, false, false]);
  });

  it('is split into steps', () => {
    const steps = splitSteps('open the report, then copy the total, after that email it');
    expect(steps.map(({ text }) => text)).toEqual(['Open the report', 'Copy the total', 'Email it']);
  });
});

describe('a draft', () => {
  it('is switched off until it is confirmed', () => {
    const draft = draftFrom({
      id: 'mail',
      name: 'Check the mail',
      instruction: 'Check the mail',
      schedule: { kind: 'daily', time: '09:00' },
      unattended: true,
      enabled: true,
      createdAt: '',
    });
    expect(fillPlaceholders(draft.summary)).toBe('Every day at 09:00: “Check the mail” — shall I save that?');
    expect(draft.task.enabled).toBe(false);
    expect(draft.task).not.toHaveProperty('nextRunAt');
    expect(new Date(confirmDraft(draft).nextRunAt!).getHours()).toBe(9);
  });
});
