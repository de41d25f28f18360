import { expect, it } from 'vitest';
import { lineAt, participant, taskOf, wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { issueDescription } from '../actions/task-text.ts';
import { draftFollowUps } from './draft.ts';

const bodies = (wrap: Wrap) =>
  draftFollowUps(wrap, [], { gmail: true, slack: true, github: true }).map(({ body }) => body);

const SAID = 'I fix the crash tomorrow at 3, after I have seen my divorce lawyer';

it('tells others what is to be done, and when, but nothing of what was said', () => {
  const task = taskOf({
    title: 'Fix the crash',
    isSoftware: true,
    due: '2025-03-06',
    duePhrase: 'tomorrow at 3',
    sourceSegmentId: 's0',
  });
  const wrap = wrapOf({
    title: 'Weekly',
    startedAt: new Date(2025, 2, 5, 10).toISOString(),
    participants: [participant('You', { source: 'mic', aliases: ['Nora Ali'] }), participant('Dana Lee')],
    segments: [lineAt(0, 1, SAID)],
    tasks: [task, taskOf({ title: 'Test the microphones', ownerName: 'You', mine: true })],
  });
  const [mail, slack, issue, ...others] = bodies(wrap);
  expect(others).toEqual([]);
  expect(mail).toMatch(
    /- Fix the crash \(Dana Lee\), Thursday 6 March, 3:00\n- Test the microphones \(me\)\n+Nora$/,
  );
  expect(slack).toBe(
    `Hi Dana — from "Weekly" (Wed Mar 05 2025), you're on:\n• Fix the crash (Thursday 6 March, 3:00)`,
  );
  expect(issue).toBe('From "Weekly" on Wed Mar 05 2025.\n\nOwner: Dana Lee — Thursday 6 March, 3:00');
  expect(issueDescription(task, wrap)).toBe(
    'From "Weekly".\n\nAgreed on Wed Mar 05 2025, for Thursday 6 March, 3:00.',
  );
});

it('writes in Arabic after an Arabic meeting', () => {
  const wrap = wrapOf({
    title: 'اجتماع خطة الإطلاق',
    startedAt: new Date(2025, 2, 5, 10).toISOString(),
    participants: [participant('نورا', { source: 'mic' }), participant('د. عبد الله سالم')],
    words: 'سنرسل العقد غدًا إلى البنك',
    tasks: [
      taskOf({
        title: 'إرسال العقد',
        ownerName: 'د. عبد الله سالم',
        due: '2025-03-14',
        duePhrase: 'بعد بكرا',
      }),
    ],
    decisions: [{ id: 'd', text: 'الإطلاق في أبريل', by: null, segmentId: null }],
  });
  const [mail, slack] = bodies(wrap);
  expect(mail).toMatch(/^مرحبًا بالجميع،\n[^a-z]+\nنورا$/);
  expect(slack).toBe(
    'مرحبًا د. عبد الله، هذه مهامك من «اجتماع خطة الإطلاق» (الأربعاء، 5 مارس 2025):\n• إرسال العقد (الجمعة، 14 مارس)',
  );
});

it('tells each person what they and everybody have to do, in the language of those tasks', () => {
  const wrap = wrapOf({
    title: 'Weekly',
    language: 'ar',
    startedAt: new Date(2025, 11, 30, 10).toISOString(),
    participants: ['You', 'Dana Lee', 'Sam Roth'].map((name, at) =>
      participant(name, at === 0 ? { source: 'mic' } : { personId: `p${at}` }),
    ),
    tasks: [
      taskOf({ title: 'Run the table', ownerName: 'Dana Lee', ownerPersonId: 'p1', due: '2026-01-02' }),
      taskOf({
        title: 'Mend the chairs',
        ownerName: 'Sam Roth',
        ownerPersonId: 'p2',
        due: '2026-01-04',
        duePhrase: 'on the weekend of 3 and 4 January',
      }),
      taskOf({ title: 'Change your password', ownerName: 'Everybody', due: null, duePhrase: 'at once' }),
      taskOf({ title: 'Find a room', ownerName: 'Unassigned' }),
    ],
  });
  const [mail, ...messages] = bodies(wrap);
  expect(mail).toContain('- Change your password (Everybody), at once\n');
  expect(messages.map((body) => body.split('\n').slice(1))).toEqual([
    ['• Run the table (Friday, 2 January 2026)', '• Change your password (at once)'],
    ['• Mend the chairs (on the weekend of 3 and 4 January)', '• Change your password (at once)'],
  ]);
});
