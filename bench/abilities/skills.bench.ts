// What skills and learning add to a request, and what the longest of them do to the main process.
import { deflateRawSync } from 'node:zlib';
import { shareable } from '../../src/main/abilities/skills/learning/shareable.ts';
import { forgetUserSkills, userSkills } from '../../src/main/abilities/skills/own/user-skills.ts';
import { recipeBlock } from '../../src/main/abilities/skills/recipes/block.ts';
import { markRecipesUsed, recallRecipes } from '../../src/main/abilities/skills/recipes/book.ts';
import { skillHints } from '../../src/main/abilities/skills/tags/skill-hints.ts';
import { skillsWorker } from '../../src/main/abilities/skills/worker.ts';
import { writeRecipes } from '../../src/main/agent/store/facts.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { shippedSkills } from '../../test/support/prompts.ts';
import { skillNames, skillsText } from '../../server/skills/skill-library.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const REQUEST = 'Send an email to Sam about the invoice of March, and put the payouts into the sheet. ';
const MIB = 1024 * 1024;
const SKILLS = 300;
const RECIPES = 80;

/** Beginnings of what the patterns look for, over and over. */
const PIECES = [
  'a',
  ' ',
  '"',
  '1 ',
  '1-',
  'a.',
  'a@',
  'a.b-',
  'what ',
  'who smell ',
  'when did the ',
  'how this ',
  'edit my ',
  'build the ',
  'where did ',
  'facebook ',
  'c:\\users\\',
  'https://a/',
  'sk-',
  'مين ',
  'صور ',
];

/** Text from a vocabulary of 3,000 words, the same at every run. */
const words = (count: number, seed: number) =>
  Array.from({ length: count }, (_, index) => `word${(seed * 31 + index * index * 7) % 3000}`).join(' ');

async function slowest(name: string, work: (text: string) => unknown): Promise<Figure> {
  const times: { piece: string; ms: number }[] = [];
  for (const piece of PIECES) {
    const text = piece.repeat(20_000 / piece.length);
    times.push({ piece, ms: median(await timeRuns(5, () => work(text))) });
  }
  const worst = times.toSorted((first, second) => second.ms - first.ms)[0]!;
  return {
    name: `${name}, slowest on 20,000 hostile characters ("${worst.piece.trim()}")`,
    value: worst.ms,
    unit: 'ms',
    goal: 25,
  };
}

/** 500 entries that each claim to be small, and unpack to more than is allowed. All have the same data. */
function worstPackage(): Uint8Array {
  const name = Buffer.from('SKILL.md');
  const data = deflateRawSync(Buffer.alloc(6 * MIB));
  const local = Buffer.alloc(30);
  local.writeUInt32LE(0x04034b50);
  local.writeUInt16LE(name.length, 26);
  const central = Buffer.alloc(46);
  central.writeUInt32LE(0x02014b50);
  central.writeUInt16LE(8, 10);
  central.writeUInt32LE(data.length, 20);
  central.writeUInt32LE(5, 24);
  central.writeUInt16LE(name.length, 28);
  const end = Buffer.alloc(22);
  end.writeUInt32LE(0x06054b50);
  end.writeUInt16LE(500, 10);
  end.writeUInt32LE(local.length + name.length + data.length, 16);
  const entries = Array.from({ length: 500 }, () => [central, name]).flat();
  return Buffer.concat([local, name, data, ...entries, end]);
}

async function fillStores(): Promise<void> {
  for (let seed = 0; seed < SKILLS - 1; seed++) {
    await userSkills.add({ title: words(4, seed), when: words(15, seed + 1), body: words(170, seed + 2) });
  }
  writeRecipes(
    Array.from({ length: RECIPES }, (_, seed) => ({
      id: String(seed),
      task: words(12, seed),
      steps: ['Open it', 'Close it'],
      ok: true,
      result: 'Done.',
      ms: 1,
      at: new Date(0).toISOString(),
      uses: 0,
    })),
  );
}

async function whatRunIsTold(): Promise<void> {
  const task = words(12, 5);
  const recipes = recallRecipes(task);
  markRecipesUsed(recipes);
  const told = recipeBlock(recipes) + (await userSkills.forTask(task));
  if (!told.includes('What happened last time:') || !told.includes("The user's own procedures"))
    throw new Error('The run was not told of its recipes and skills.');
}

const benchmark: Benchmark = async () => {
  const { remove } = installFakeHost();
  const library = shippedSkills();
  const hints = skillHints(REQUEST);
  try {
    await fillStores();
    const request = (REQUEST + REQUEST.repeat(3)).slice(0, 300);
    const figures: Figure[] = [
      {
        name: 'skillHints, 300 characters',
        value: median(await timeRuns(200, () => skillHints(request))),
        unit: 'ms',
        goal: 1,
      },
      await slowest('skillHints', (text) => skillHints(text)),
      await slowest('shareable', (text) => shareable(text, 20_000)),
      {
        name: `recipes and ${SKILLS} skills, added to a run`,
        value: median(await timeRuns(50, whatRunIsTold)),
        unit: 'ms',
        goal: 10,
      },
      {
        name: 'choosing skills for a relayed call',
        value: median(
          await timeRuns(200, () => {
            const chosen = library.choose(hints, '');
            return skillNames(chosen) + skillsText(chosen);
          }),
        ),
        unit: 'ms',
        goal: 1,
      },
    ];

    await skillsWorker.ask('ready', undefined);
    const body = words(800_000, 3).slice(0, 5 * MIB - 1);
    const held = async (name: string, work: () => Promise<unknown>) =>
      figures.push({
        name: `event loop held, ${name}`,
        value: await longestHold(work),
        unit: 'ms',
        goal: 50,
      });
    await held('keeping a skill of 5 MiB', () => userSkills.add({ title: 'A long book', body }));
    forgetUserSkills();
    await held('reading it and the others again', userSkills.list);
    await held('the first search after that', () => userSkills.search('a long book'));
    const bytes = worstPackage();
    await held('a package of 500 entries that overflow', () =>
      skillsWorker.ask('readSkillPackage', { bytes, fileName: 'a.skill' }).catch(() => {}),
    );
    return figures;
  } finally {
    skillsWorker.stop();
    remove();
  }
};

export default benchmark;
