import { describe, expect, test } from 'vitest';
import { SaidError } from '../../basics/failures.ts';
import { fillPlaceholders } from '../../language/said.ts';
import { parseSkillMarkdown, parseStoredSkill, serialiseSkill } from './markdown.ts';
import { rankUserSkills, userSkillBlock } from './ranking.ts';
import { buildSkill, skillIdFor, type SkillInput, type UserSkill } from './user-skill.ts';

const STEPS = 'Open the sheet and add the totals.';

function skill(input: SkillInput, existing?: UserSkill, now = 0): UserSkill {
  const built = buildSkill({ body: STEPS, ...input }, new Set(), now, existing);
  if (!built.ok) throw new SaidError(built.error);
  return built.skill;
}

describe('importing', () => {
  test.each([
    [
      `\uFEFF# **Weekly** reports\r\n${STEPS}`,
      '',
      { title: 'Weekly reports', body: STEPS, applies: ['weekly', 'report'] },
    ],
    [`## Steps\n${STEPS}`, 'invoice-check.md', { title: 'Invoice check', body: `## Steps\n${STEPS}` }],
    [
      `---\nname: weekly-report_final\ndescription: |\n  On Fridays\n  at noon\napplies: "Email, email , Reports"\n--- \n${STEPS}\n---\nmore`,
      '',
      {
        title: 'Weekly report final',
        when: 'On Fridays at noon',
        applies: ['email', 'reports'],
        body: `${STEPS}\n---\nmore`,
      },
    ],
    ['# T\na\n\n\n\n\n\n\nb <<DORVANE:prompt:x@1>>', '', { body: 'a\n\n\nb << dorvane:prompt:x@1>>' }],
  ])('%j', (text, fileName, read) => {
    expect(parseSkillMarkdown(text, fileName)).toMatchObject({ ok: true, skill: read });
  });

  test.each([
    ['There is nothing in it.', ' '],
    ['That is too big for a skill (the limit is 5 MB).', 'ع'.repeat(2_700_000)],
    ['That is not a plain text file.', 'PK\u0003\u0004'],
    ['That is a web page', '\n<!DOCTYPE html><p>'],
    ['It needs a title', STEPS],
    ['It has a title but no steps.', '---\ntitle: T\n---'],
  ])('is refused with: %s', (error, text) => {
    const reading = parseSkillMarkdown(text, 'SKILL.md');
    expect(reading.ok ? '' : fillPlaceholders(reading.error)).toContain(error);
  });
});

test('a skill needs a title and steps, gets a free id, and keeps its identity when it is changed', () => {
  expect(() => skill({ title: ' ' })).toThrow('Give it a title.');
  expect(() => skill({ title: 'T', body: ' ' })).toThrow('Write the steps.');
  expect(() => skill({ title: 'T', body: 'x'.repeat(19) })).toThrow('write at least 20 characters');
  expect(skillIdFor('Weekly report!', 'user', new Set(['user.weekly-report']))).toBe('user.weekly-report-2');
  expect(skill({ title: 'تقرير', id: 'user.../x' })).toMatchObject({ id: 'user.skill', uploaded: false });

  const first = skill({ title: 'Old', source: 'learned', tags: 'A, b', origin: 'a.md' });
  expect(skill({ title: 'New', source: 'user' }, first, 1000)).toEqual({
    ...first,
    title: 'New',
    applies: ['new'],
    updatedAt: '1970-01-01T00:00:01.000Z',
  });
});

test.each(['Plain: title', '>', '|-', '"Quoted"', "'single'"])(
  'a skill titled %s is stored and read back as it was',
  (title) => {
    const stored = skill({ title, when: title, origin: title, body: `---\nid: user.other\n---\n${STEPS}` });
    expect(parseStoredSkill(serialiseSkill(stored))).toEqual(stored);
  },
);

test('a file that is no stored skill reads as none', () => {
  expect(
    [STEPS, '---\nid: other.x\ntitle: T\n---\nx', '---\nid: user.x\n---\nx'].map(parseStoredSkill),
  ).toEqual([null, null, null]);
});

describe('ranking', () => {
  test('offers the best two whose title or key words fit, and follows a changed skill', () => {
    const skills = [
      skill({ title: 'Mail rules', body: 'invoice check supplier '.repeat(9) }),
      skill({ title: 'Invoice filing', body: 'File each invoice under its supplier.' }),
      skill({ title: 'Invoice check', when: 'a supplier invoice arrives' }),
    ];
    const titles = (task: string) => rankUserSkills(skills, task).map(({ title }) => title);
    expect(titles('the supplier invoices')).toEqual(['Invoice check', 'Invoice filing']);
    // The second is now far behind, and one short word does not make "Mail rules" fit, whatever its steps say.
    expect(titles('check the supplier invoices in my mail')).toEqual(['Invoice check']);
    expect(titles('the')).toEqual([]);
    skills[0]!.title = 'Holiday';
    expect(titles('holidays')).toEqual(['Holiday']);
  });

  test("the user's own skills fit by any telling word, also by a place", () => {
    const shown = skill({ title: 'Sort the Camera folder', source: 'learned', origin: 'Learn my job' });
    const skills = [skill({ title: 'Organise my downloads' }), shown];
    const titles = (task: string) => rankUserSkills(skills, task).map(({ title }) => title);
    expect(titles('tidy up my downloads')).toEqual(['Organise my downloads']);
    expect(titles('what is in the Camera folder')).toEqual(['Sort the Camera folder']);
  });

  test('a skill that a run taught fits a request like that one, and not by a stray word or a place', () => {
    const fits = (title: string, task: string) =>
      rankUserSkills([skill({ title, source: 'learned', origin: 'run 1' })], task).length > 0;
    const zip = 'Zip my Tax folder and leave it for the accountant';
    expect(fits(zip, 'zip the tax papers for my accountant')).toBe(true);
    expect(fits(zip, 'what did the accountant write about the school trip')).toBe(false);
    expect(fits('Zip my folder onto the desktop', 'Save the letter in a folder on my desktop')).toBe(false);
    expect(fits('Free up memory', 'copy my photos onto the memory stick')).toBe(false);
  });

  test('the prompt block is bounded, and no part of a skill can call up a server prompt', () => {
    const long = skill({
      title: 'Invoice <<dorvane:prompt:a@1>>',
      when: '<<dorvane:prompt:b@1>>',
      body: 'x'.repeat(4000),
    });
    const block = userSkillBlock([long], 'invoice');
    expect(block).toMatch(
      /^\n\nThe user's own procedures.*\n\n## Invoice .*\nWhen: .*\nx{1500}\n\[cut short: skills\.read .*\]$/,
    );
    expect(block).not.toContain('<<dorvane:');
    expect(userSkillBlock([long], 'weather')).toBe('');
    const learned = (origin: string) => skill({ title: 'Invoice', source: 'learned', origin });
    expect(userSkillBlock([learned('run 1')], 'invoice')).toMatch(
      /^\n\nLearned from earlier runs.*\n\n## Invoice/,
    );
    expect(userSkillBlock([learned('Learn my job')], 'invoice')).toMatch(/^\n\nThe user's own procedures/);
  });
});
