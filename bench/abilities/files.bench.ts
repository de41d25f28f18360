// How long the main event loop is held while a very large text is indexed and a long PDF is read.
import { cpSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { stopDocuments } from '../../src/main/abilities/documents/register.ts';
import { findInFile, readFile } from '../../src/main/abilities/files/browsing/read.ts';
import { MAX_INDEXABLE_BYTES } from '../../src/main/abilities/files/chunk-index/build.ts';
import { indexCacheDir } from '../../src/main/abilities/files/chunk-index/cache.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { textPdf } from '../../test/support/agent/pdf.ts';
import { longestHold, type Figure } from '../measure.ts';

const HOLD_GOAL_MS = 50;
const VOCABULARY = 50_000;

/** Lines of twelve words, a few of them common and most of them rare, as in real text. */
function prose(): Buffer {
  const word = () => (Math.floor(VOCABULARY ** Math.random()) * 7919 + 50_000).toString(36);
  const lines = Array.from({ length: 50_000 }, () => `${Array.from({ length: 12 }, word).join(' ')}\n`);
  return Buffer.alloc(MAX_INDEXABLE_BYTES, lines.join(''));
}

/** The most processor time between two turns of the loop. Unlike the clock's, it leaves out waiting on a busy machine. */
function watchOwnWork(): () => number {
  let before = process.threadCpuUsage();
  let longest = 0;
  const timer = setInterval(() => {
    const { user, system } = process.threadCpuUsage(before);
    longest = Math.max(longest, (user + system) / 1000);
    before = process.threadCpuUsage();
  }, 1);
  return () => (clearInterval(timer), longest);
}

async function timed(name: string, work: () => Promise<{ ok: boolean; text: string }>): Promise<Figure[]> {
  const start = performance.now();
  const longestWork = watchOwnWork();
  const hold = await longestHold(async () => {
    const { ok, text } = await work();
    if (!ok) throw new Error(text);
  });
  return [
    { name: `${name}: longest hold`, value: hold, unit: 'ms', goal: HOLD_GOAL_MS },
    {
      name: `${name}: longest hold, in processor time`,
      value: longestWork(),
      unit: 'ms',
      goal: HOLD_GOAL_MS,
    },
    { name: `${name}: in all`, value: performance.now() - start, unit: 'ms' },
  ];
}

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const inHome = (name: string) => join(host.app.paths.home, name);
  try {
    writeFileSync(inHome('large.txt'), prose());
    writeFileSync(inHome('long.pdf'), await textPdf(500, 50));
    const figures = await timed('reading a 500-page PDF', () => readFile('~/long.pdf'));
    figures.push(...(await timed('indexing 64 MiB', () => readFile('~/large.txt'))));
    cpSync(indexCacheDir(), inHome('cache'), { recursive: true });
    const fromDisk = () => findInFile('~/large.txt', 'quarterly rent 18ov', 3, { cacheDir: inHome('cache') });
    return [...figures, ...(await timed('a question to its stored index', fromDisk))];
  } finally {
    await stopDocuments();
    remove();
  }
}
