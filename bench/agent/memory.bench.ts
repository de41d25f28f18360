// A memory of years: 2,000 facts in 500 sections, of 20 businesses and the people around them.
import { cpSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import { memoryDir } from '../../src/main/agent/memory/folder.ts';
import { memoryFacts } from '../../src/main/agent/memory/service/page-facts.ts';
import { recallForTask } from '../../src/main/agent/memory/service/recall.ts';
import { saveMemory } from '../../src/main/agent/memory/service/save.ts';
import { startMemory } from '../../src/main/agent/memory/register.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Figure, median } from '../measure.ts';

const BUSINESSES = 20;
const SECTIONS = 500;
const FACTS_EACH = 4;
const ROUNDS = 15;
const BATCH = 100;

/** Made-up words, the same in every run: no two facts may be taken for one. */
function words(seed: number, count: number): string {
  const syllables = ['ba', 'ke', 'li', 'mo', 'ru', 'sa', 'te', 'vi', 'no', 'da', 'pe', 'zu'];
  let state = seed * 7919 + 17;
  const next = () => (state = (state * 48_271) % 2_147_483_647);
  const word = () => Array.from({ length: 3 }, () => syllables[next() % syllables.length]).join('');
  return Array.from({ length: count }, word).join(' ');
}

const businessName = (number: number) => {
  const word = words(number + 5000, 1);
  return `${word.charAt(0).toUpperCase()}${word.slice(1)} ${String.fromCharCode(65 + number)}works`;
};

function subjectOf(section: number): { about: string; category: string } {
  if (section < BUSINESSES) return { about: businessName(section), category: 'business' };
  const categories = ['people', 'projects', 'tools', 'preferences', 'personal', 'profile'];
  return { about: `${words(section + 9000, 2)} notes`, category: categories[section % categories.length]! };
}

function fact(section: number, number: number) {
  const owner = section % 3 === 0 ? ` for ${businessName(section % BUSINESSES)}` : '';
  const text = `${words(section * FACTS_EACH + number, 9)}${owner}`;
  return { text, source: 'typed', sensitiveOk: true, ...subjectOf(section) };
}

export default async function measure(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  const print = console.log;
  console.log = () => {};
  try {
    startMemory();
    const facts = Array.from({ length: SECTIONS * FACTS_EACH }, (_, index) =>
      fact(Math.floor(index / FACTS_EACH), index % FACTS_EACH),
    );
    saveMemory(facts);
    const held = memoryFacts().length;
    if (held < 0.98 * facts.length) throw new Error(`Only ${held} facts were kept apart.`);
    const task = (round: number) =>
      `Write the price list of ${businessName(round % BUSINESSES)} and send it to ${words(round * 40, 9)}`;
    const fresh = (number: number) => ({
      text: words(number + 100_000, 9),
      source: 'typed',
      sensitiveOk: true,
    });
    let made = 0;
    const batch = (size: number) => Array.from({ length: size }, () => fresh(made++));
    const rows: [name: string, goal: number, work: () => unknown][] = [
      ['the memory block of a task', 10, () => recallForTask(task(made++))],
      ['saving one fact', 25, () => saveMemory(batch(1))],
      ['saving 100 facts', 50, () => saveMemory(batch(BATCH))],
      ["the page's list", 30, memoryFacts],
      ['start-up with nothing changed', 5, startMemory],
    ];
    const kept = `${memoryDir()}.kept`;
    cpSync(memoryDir(), kept, { recursive: true, preserveTimestamps: true });
    const figures: Figure[] = [];
    for (const [name, goal, work] of rows) {
      const times: number[] = [];
      for (let round = 0; round < ROUNDS; round++) {
        // Every round finds as many facts. A run is told of them before it saves, and a new start has read nothing.
        cpSync(kept, memoryDir(), { recursive: true, preserveTimestamps: true });
        if (work === startMemory) utimesSync(join(memoryDir(), 'index.json'), new Date(), new Date());
        else recallForTask(task(round));
        const before = performance.now();
        work();
        times.push(performance.now() - before);
      }
      figures.push({ name, goal, value: median(times), unit: 'ms' });
    }
    return figures;
  } finally {
    console.log = print;
    remove();
  }
}
