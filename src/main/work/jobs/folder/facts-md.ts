// FACTS.md: what earlier milestones found that later ones need.
import type { JobFact } from '../record/model.ts';
import { oneLine } from '../record/text.ts';
import { linesOf } from './lines.ts';

const HEADER = '# Facts\n\nWhat earlier milestones found that later ones need.\n\n';
const WHOLE_JOB = 'job';
const FACT_CHARS = 1200;
const FACT_LINE = /^- \[([^\]]+)\] (.*)$/;

export function renderFactsMd(facts: readonly JobFact[]): string {
  const lines = facts.map(
    ({ milestoneId, text }) => `- [${milestoneId ?? WHOLE_JOB}] ${oneLine(text, FACT_CHARS)}\n`,
  );
  return `${(HEADER + lines.join('')).trimEnd()}\n`;
}

export function parseFactsMd(markdown: string): JobFact[] {
  return linesOf(markdown).flatMap((line) => {
    const [, owner, text = ''] = FACT_LINE.exec(line) ?? [];
    return owner ? [{ milestoneId: owner === WHOLE_JOB ? null : owner, text }] : [];
  });
}
