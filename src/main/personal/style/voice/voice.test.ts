import { expect, test } from 'vitest';
import { measureVoice, type VoiceSample } from './measure.ts';
import { profileText } from './profile-text.ts';

const dictated = (...texts: string[]): VoiceSample[] => texts.map((text) => ({ text, source: 'dictation' }));

test('tells greetings, sign-offs, laughs and favourite phrases from what is said once', () => {
  const voice = measureVoice(
    dictated(
      'Heyy Sam, hahahahaha that was a great launch party, Thanks 🙏',
      'heyy you, hahaha let us plan the launch party. thanks 🙏',
      'السلام عليكم يا أحمد, the launch party is on. Best regards,',
      'السلام عليكم مرة تانية, see the list. best regards',
      'two words',
    ),
  );
  expect(voice).toMatchObject({
    texts: 4,
    laughs: ['hahaha'],
    greetings: ['heyy', 'السلام'],
    signOffs: ['best regards', 'thanks 🙏'],
    phrases: ['launch party'],
    topEmoji: ['🙏'],
    mixed: 0.5,
  });
  expect(profileText(voice)).toContain('- Opens with: "heyy", "السلام".\n- Signs off with: "best regards"');
  expect(profileText(measureVoice(dictated('one two three', 'four five six')))).toBe('');
});

test('shows lines of the user without what identifies people, and none that holds a credential', () => {
  const samples: VoiceSample[] = [
    ...dictated(
      'call me on +20 100 555 1234 or write to sam.lee@mail.example.com about https://a.example/x?y',
      'the wifi password is hunter2 hunter2 and please tell nobody else about it',
      'the wifi password is hunter2 hunter2 and tell no one else about it ever',
      'my wifi password is hunter2 hunter2 and tell no one else about it at all',
      'too short for a line',
    ),
    {
      text: 'git rebase main and then push it to the other remote',
      source: 'dictation',
      surface: 'terminal',
    },
    { text: 'yo what is up', source: 'interview' },
  ];
  const voice = measureVoice(samples);
  expect(voice.texts).toBe(7);
  expect(voice.samples).toEqual(['yo what is up', 'call me on [number] or write to [email] about [link]']);
  expect(profileText(voice)).not.toContain('hunter2');
});
