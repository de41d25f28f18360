// Nothing calls it yet: how far the outcome of an action is proven, and whether the state changed in the way that its kind promises.
import type { ProofLevel } from '../../../../shared/agent/run.ts';
import type { ActionKind } from './adapter-ranks.ts';

export type Execution = 'accepted' | 'rejected' | 'timed_out' | 'failed';

export interface ActionEvidence {
  level: 'proved' | 'changed';
  how: string;
}

/** The part of an action's outcome that proof is judged by. */
export interface EvidencedOutcome {
  execution: Execution;
  evidence: readonly ActionEvidence[];
}

const FINGERPRINT_FIELDS = [
  'document',
  'focus',
  'window',
  'process',
  'dirty',
  'treeHash',
  'textHash',
  'screenHash',
] as const;
type FingerprintField = (typeof FINGERPRINT_FIELDS)[number];

export type StateFingerprint = Partial<Record<FingerprintField, string | number | boolean>> & {
  /** The application's own state values. */
  app?: Record<string, string>;
};
type MaybeFingerprint = StateFingerprint | null | undefined;

const EXPECTED_CHANGES: Record<ActionKind, readonly FingerprintField[]> = {
  navigate: ['document'],
  'enter-text': ['textHash', 'dirty'],
  activate: ['focus', 'window'],
  launch: ['process', 'window'],
  'write-file': ['document'],
  domain: [],
  read: [],
};

export function provenLevel({ execution, evidence }: EvidencedOutcome): ProofLevel | null {
  if (execution !== 'accepted') return null;
  if (evidence.some((item) => item.level === 'proved')) return 'proved';
  return evidence.length > 0 ? 'changed' : 'accepted';
}

/** A value that only one side has never counts as changed. */
function differs(before: unknown, after: unknown): boolean {
  return before !== undefined && after !== undefined && before !== after;
}

export function fingerprintDiff(before: MaybeFingerprint, after: MaybeFingerprint): string[] {
  const appKeys = Object.keys(before?.app ?? {}).filter((key) =>
    differs(before?.app?.[key], after?.app?.[key]),
  );
  return [
    ...FINGERPRINT_FIELDS.filter((field) => differs(before?.[field], after?.[field])),
    ...appKeys.map((key) => `app.${key}`),
  ];
}

function expectedChange(kind: ActionKind): readonly FingerprintField[] {
  return EXPECTED_CHANGES[kind];
}

export function transitionHappened(
  kind: ActionKind,
  before: MaybeFingerprint,
  after: MaybeFingerprint,
): 'yes' | 'no' | 'unverifiable' {
  const comparable = expectedChange(kind).filter(
    (field) => before?.[field] !== undefined && after?.[field] !== undefined,
  );
  if (comparable.length === 0) return 'unverifiable';
  return comparable.some((field) => before?.[field] !== after?.[field]) ? 'yes' : 'no';
}
