// The user's own skills, from the page to the sealed file, the service and the next prompt.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { copyOf } from '../../../core/store/second-copy.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { flushSkillQueue, type SkillSender, submitUserSkill } from './review.ts';
import { forgetUserSkills, userSkills } from './user-skills.ts';

useFakeHost();
afterEach(() => {
  setIncognito(false);
  forgetUserSkills();
});

const BODY = '1. Open the payouts page\n2. Compare it with the sheet';
const entry = (title: string) => ({ title, when: '', body: BODY });

it('seals a skill, and finds it for a fitting task after a restart', async () => {
  await submitUserSkill(entry('Match Stripe payouts'), async () => 'later');
  const [name = ''] = readdirSync(dataPath('skills'));
  expect(name).toBe('user.match-stripe-payouts.skill');
  expect(readFileSync(dataPath('skills', name), 'latin1')).not.toContain('payouts page');
  forgetUserSkills();
  expect(await userSkills.forTask('match the payouts of today')).toContain('Compare it with the sheet');
  expect(await userSkills.forTask('play some jazz')).toBe('');
});

it('sends each skill once, oldest first, and keeps what could not be sent', async () => {
  const answers: Awaited<ReturnType<SkillSender>>[] = ['later', 'refused', 'later'];
  const asked: string[] = [];
  const send: SkillSender = async ({ clientId }) => {
    asked.push(clientId);
    return answers.shift() ?? 'sent';
  };
  expect(await submitUserSkill(entry('First'), send)).toEqual({ added: true, sent: false });
  await userSkills.add(entry('Second'));
  expect(await flushSkillQueue(send)).toBe(0);
  forgetUserSkills();
  expect(await Promise.all([flushSkillQueue(send), flushSkillQueue(send)])).toEqual([1, 1]);
  expect(await flushSkillQueue(send)).toBe(0);
  expect(asked).toEqual(['user.first', 'user.first', 'user.second', 'user.second']);
});

it('keeps a skill that is imported twice once, and another of its name beside it', async () => {
  for (const body of [BODY, `${BODY}\n`, '1. Ask the bank for its list'])
    await userSkills.add({ ...entry('Payouts'), body });
  expect((await userSkills.list()).map(({ id }) => id)).toEqual(['user.payouts', 'user.payouts-2']);
});

it('changes and removes only what was learned', async () => {
  const own = await userSkills.add(entry('Mine'));
  const learned = await userSkills.add({ ...entry('Theirs'), source: 'learned' });
  await expect(userSkills.update(own.id, {})).rejects.toThrow('Only a learned skill can be updated');
  expect(await userSkills.remove(own.id)).toBe(false);
  expect(await userSkills.update(learned.id, { body: `${BODY} again` })).toMatchObject({
    applies: learned.applies,
    uploaded: true,
  });
  expect((await userSkills.update(learned.id, { title: 'Ours' })).applies).toEqual(['ours']);
  expect(await userSkills.remove(learned.id)).toBe(true);
});

it('takes a file that it cannot read for neither deleted nor free', async () => {
  const { id } = await userSkills.add(entry('Payouts'));
  const file = dataPath('skills', `${id}.skill`);
  for (const each of [file, copyOf(file)]) writeFileSync(each, 'sealed with another key');
  forgetUserSkills();
  expect(await userSkills.list()).toEqual([]);
  expect(await userSkills.isDeleted(id)).toBe(false);
  expect((await userSkills.add(entry('Payouts'))).id).toBe(`${id}-2`);
  expect(readFileSync(file, 'utf8')).toBe('sealed with another key');
});

it('saves nothing in incognito', async () => {
  setIncognito(true);
  await expect(submitUserSkill(entry('Payouts'))).rejects.toThrow('This is not saved in Incognito.');
});
