// Hints for a stuck run, and what is kept of them.
import { expect, it, onTestFinished, vi } from 'vitest';
import { learningLink, researchLink } from '../links.ts';
import { researchWhenStuck, resetStuck, settleStuck } from './stuck-research.ts';
import type { StuckReport } from './stuck-words.ts';

const REPORT: StuckReport = {
  runId: 'run-1',
  task: 'export the sheet',
  kind: 'repeating',
  tool: 'page.read',
  action: 'read the page',
  error: 'FAILED [TIMEOUT]: https://sheets.test/d/12345 did not answer within 250s.',
  observations: [],
  app: 'chrome — Budget',
  skillIds: [],
  mayLookUp: true,
};

function learning(known: { id: string; fix: string } | null = null) {
  const link = {
    problemWords: (text: string) => text.toLowerCase(),
    shareable: (text: string) => text,
    recallConclusion: () => known,
    noteConclusionUsed: vi.fn(),
    addConclusion: vi.fn(),
    requestPatch: vi.fn(async () => ({ id: 'patch-1' })),
    reportPatch: vi.fn(),
  };
  const answer = {
    ok: true as const,
    sources: 1,
    text: 'Google AI Mode answered:\n\nReload it.\n  top results:\n1. a link',
  };
  onTestFinished(learningLink.fill(link));
  onTestFinished(
    researchLink.fill({
      aiModeSearch: async () => answer,
      foundSoFar: () => '',
    }),
  );
  onTestFinished(resetStuck);
  return link;
}

it('offers a learned fix once, then looks up each problem once, three in all', async () => {
  const link = learning({ id: 'known', fix: 'Wait for it.' });
  expect(await researchWhenStuck(REPORT)).toMatchObject({ from: 'learned', hint: 'Wait for it.' });
  expect(await researchWhenStuck(REPORT)).toEqual({
    from: 'research',
    hint: 'Reload it.',
    patchId: 'patch-1',
    query: `chrome: "sheets.test did not answer within s" keeps happening. How do I fix this? I'm trying to export the sheet.`,
  });
  expect(await researchWhenStuck(REPORT)).toBeNull();
  for (const tool of ['a', 'b', 'c']) await researchWhenStuck({ ...REPORT, tool });
  expect(link.requestPatch).toHaveBeenCalledTimes(3);
});

it('looks nothing up for a run that may not, and still offers what is known', async () => {
  const link = learning({ id: 'known', fix: 'Wait for it.' });
  const held = { ...REPORT, mayLookUp: false };
  expect(await researchWhenStuck(held)).toMatchObject({ from: 'learned' });
  expect(await researchWhenStuck(held)).toBeNull();
  expect(link.requestPatch).not.toHaveBeenCalled();
});

it.each([true, false])(
  'keeps a fix only from a run that was proved (%s), and reports its patch either way',
  async (proved) => {
    const link = learning();
    await researchWhenStuck(REPORT);
    expect(settleStuck('run-1', proved)).toBe(Number(proved));
    expect(link.addConclusion).toHaveBeenCalledTimes(Number(proved));
    expect(link.reportPatch).toHaveBeenCalledExactlyOnceWith('patch-1', proved);
  },
);
