// One condition in JOB.md: "- [x] the report is saved {id=c1 proof=file origin=request}".
import type { CriterionProof } from '../../../../shared/agent/proof.ts';
import { isOneOf } from '../../../../shared/basics/records.ts';
import type { CriterionStatus } from '../../../../shared/jobs/views.ts';
import type { JobCriterion } from '../record/model.ts';
import { oneLine } from '../record/text.ts';
import { NOTHING, readPair } from './lines.ts';

const STORED_PROOFS = ['file', 'attached', 'sent', 'playing', 'text', 'doc'] as const;
const BOXES: Record<CriterionStatus, string> = { open: ' ', met: 'x', blocked: '-' };
const STATUS_BY_BOX: Partial<Record<string, CriterionStatus>> = { x: 'met', '-': 'blocked' };

const CRITERION_LINE = /^- \[([ x-])\] (.*) \{([^{}]*)\}$/;

function writeProof(proof: CriterionProof | null): string {
  if (proof?.kind === 'text' && proof.needle)
    return `text:${encodeURIComponent(proof.needle.toWellFormed())}`;
  return proof?.kind ?? NOTHING;
}

function readProof(text: string): CriterionProof | null {
  const [kind, needle] = text.split(':');
  if (!isOneOf(kind, STORED_PROOFS)) return null;
  if (!needle) return { kind };
  try {
    return { kind, needle: decodeURIComponent(needle) };
  } catch {
    // Kept as it stands: without its proof the condition would hold nothing back.
    return { kind, needle };
  }
}

export function criterionLine({ id, text, proof, origin, status }: JobCriterion): string {
  return `- [${BOXES[status]}] ${oneLine(text)} {id=${id} proof=${writeProof(proof)} origin=${origin}}`;
}

export function readCriterionLine(line: string): JobCriterion | null {
  const match = CRITERION_LINE.exec(line);
  if (!match) return null;
  const [, box = '', text = '', attributes = ''] = match;
  return {
    id: readPair(attributes, 'id'),
    text,
    proof: readProof(readPair(attributes, 'proof')),
    origin: readPair(attributes, 'origin') === 'request' ? 'request' : 'model',
    status: STATUS_BY_BOX[box] ?? 'open',
  };
}
