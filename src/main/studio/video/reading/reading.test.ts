import { describe, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { Ask } from '../model/ask.ts';
import { createTelemetry } from '../model/telemetry.ts';
import { digestChunks } from './digest.ts';
import { readTextAside } from './facts-worker.ts';
import { densestChunks, prefilter } from './prefilter.ts';

useFakeHost();

describe('a long source', () => {
  const kept = (text: string) => prefilter(text).text.split('\n');

  test('loses its contents, references, page furniture and small talk', () => {
    const text = `Table of Contents
      1 Introduction ........ 3
      2.1 Market size 7
      Market Overview
      Acme Annual Report
      The weather was nice and everybody was happy.
      We met Lina Haddad there. It was pleasant. Sales rose by 12%.
      Acme Annual Report
      Page 3 of 40
      - a point about service
      - A point about service
      Acme Annual Report
      © 2024 Acme. All rights reserved.
      ## References
      Smith, J. (2020) 400 pages of work
      ## Executive summary
      Everybody was happy.
      ## What came next
      In short, patience won.
      Everybody went home.
      Name | Value | Note`;
    expect(kept(text)).toEqual([
      '## Market Overview',
      'We met Lina Haddad there. Sales rose by 12%.',
      '- a point about service',
      '## Executive summary',
      'Everybody was happy.',
      '## What came next',
      'In short, patience won.',
      'Name | Value | Note',
    ]);
  });

  test('keeps an Arabic sentence for its numbers and names', () => {
    const text = 'كان الجو جميلا. بلغت المبيعات ٥ ملايين. قال «نعم» في الاجتماع.\nالمراجع\nكتاب عن ٣ أشياء';
    expect(kept(text)).toEqual(['بلغت المبيعات ٥ ملايين. قال «نعم» في الاجتماع.']);
  });

  test('is cut into chunks, of which the richest stay in their order', () => {
    const paragraph = (at: number) => `## Part ${at}\n${`It sold ${at} units in May. `.repeat(40)}`;
    const { chunks } = prefilter(Array.from({ length: 9 }, (_, at) => paragraph(at + 1)).join('\n'), 900);
    expect(chunks.length).toBeGreaterThan(4);
    expect(chunks.every((chunk) => chunk.startsWith('##'))).toBe(true);
    const numbered = ['a first', 'b one', 'c', 'd 1 2 3', 'e 7 8', 'f'];
    expect(densestChunks(numbered, 3)).toEqual(['a first', 'd 1 2 3', 'e 7 8']);
  });
});

describe('a digest', () => {
  const chunks = Array.from({ length: 10 }, (_, at) => `chunk ${at} with ${'9 '.repeat(at)}`);

  function digesting(answer: (chunk: string) => string | Error) {
    const telemetry = createTelemetry('v1');
    const asked: string[] = [];
    let running = 0;
    let most = 0;
    const ask: Ask = async ({ user = '' }) => {
      asked.push(user);
      most = Math.max(most, ++running);
      await new Promise(setImmediate);
      running--;
      const text = answer(user);
      return { ok: typeof text === 'string', text: String(text), usage: null, ms: 1 };
    };
    return { facts: digestChunks(chunks, { ask, telemetry }), telemetry, asked, most: () => most };
  }

  test('asks about six chunks, three at a time, and once more for one that failed', async () => {
    const digest = digesting((chunk) =>
      chunk.includes('chunk 0') ? new Error('busy') : `f1|${chunk.slice(8, 15)}|num|It sold 5 units|`,
    );
    expect((await digest.facts).map(({ id, entity }) => `${id} ${entity}`)).toEqual([
      'f1 chunk 5',
      'f2 chunk 6',
      'f3 chunk 7',
      'f4 chunk 8',
      'f5 chunk 9',
    ]);
    expect(digest.asked).toHaveLength(7);
    expect(digest.most()).toBe(3);
    expect(digest.telemetry).toMatchObject({ droppedChunks: 4, counts: { digest: 7 } });
  });

  test('fails when no chunk gives a fact', async () => {
    const digest = digesting(() => 'I could not find any facts.');
    await expect(digest.facts).rejects.toThrow('the document could not be read into facts');
    expect(digest.asked).toHaveLength(7);
  });
});

test('a long text is read in a worker, and a short one here, with the same result', async () => {
  const sentence = 'The weather was nice and everybody was happy about it. ';
  const text = `## Sales\nThey rose by 12% in May.\n${sentence.repeat(2000)}`;
  const [long, short] = await Promise.all([
    readTextAside({ text, title: 'Report' }),
    readTextAside({ text: text.slice(0, 500), title: 'Report' }),
  ]);
  expect(long.facts?.map((fact) => fact.text)).toEqual(['Report', 'They rose by 12% in May.']);
  expect(short.facts?.slice(0, 2)).toEqual(long.facts);
});
