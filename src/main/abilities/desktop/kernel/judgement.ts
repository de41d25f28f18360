// Nothing calls it yet: what an action's result proves, and what to try next when it did not work. Pure.
import type { ActionEvidence, transitionHappened } from './action-proof.ts';
import type { ActionKind, AdapterFit, AdapterId } from './adapter-ranks.ts';
import type { ActResult } from './adapter.ts';

const KIND_DESCRIPTIONS: Record<ActionKind, string> = {
  activate: 'operating a control',
  'enter-text': 'entering text',
  navigate: 'moving there',
  launch: 'starting it',
  'write-file': 'writing the file',
  read: 'reading',
  domain: 'that operation',
};

export interface RecoveryStep {
  kind: 'reobserve' | 'switch-adapter' | 'handoff' | 'give-up';
  adapter?: AdapterId;
  why: string;
}

export interface Attempt {
  kind: ActionKind;
  adapter: AdapterId;
  result: ActResult;
  /** The fields of the fingerprint that differ afterwards. */
  changed: string[];
  transition: ReturnType<typeof transitionHappened>;
}

export function evidenceOf({ kind, result, changed, transition }: Attempt): ActionEvidence[] {
  if (result.execution !== 'accepted') return [];
  const proofs = (result.evidence ?? []).filter(({ level, how }) => level === 'proved' && how);
  const how = `${changed.join(', ')} changed, which is what ${KIND_DESCRIPTIONS[kind]} should change`;
  return transition === 'yes' ? [...proofs, { level: 'changed', how }] : proofs;
}

export function recoveryFor(attempt: Attempt, alternative: AdapterFit | undefined): RecoveryStep[] {
  const { kind, adapter, result, transition } = attempt;
  const dashDetail = result.detail ? ` — ${result.detail}` : '';
  const switchBecause = (trouble: string): RecoveryStep[] =>
    alternative
      ? [
          {
            kind: 'switch-adapter',
            adapter: alternative.adapter,
            why: `${adapter} ${trouble}; ${alternative.reason}`,
          },
        ]
      : [];

  if (result.execution === 'accepted') {
    if (transition !== 'no') return [];
    const why = `the ${KIND_DESCRIPTIONS[kind]} was accepted but nothing that should have moved did — read the state again before assuming it failed`;
    return [{ kind: 'reobserve', why }, ...switchBecause('may have acted on the wrong thing')];
  }
  if (result.execution === 'timed_out') {
    const why =
      'the outcome is unknown rather than bad — find out what actually happened before doing it again';
    return [{ kind: 'reobserve', why }];
  }
  if (result.execution === 'rejected') {
    const why = `the application refused that${dashDetail}. Doing it once yourself is faster than anything I can try.`;
    return [{ kind: 'handoff', why }];
  }
  if (alternative) return switchBecause(`could not do it${result.detail ? ` (${result.detail})` : ''}`);
  return [
    {
      kind: 'give-up',
      why: `${adapter} could not do it and there is no other way in from here${dashDetail}`,
    },
  ];
}
