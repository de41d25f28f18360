// A run's proof ledger: what must be true when it is finished, and what the program itself saw happen. It is
// plain data, saved with the run's checkpoint; every operation changes it in place.
import type { CriterionProof, GoalPhase, ProofKind } from '../../../../shared/agent/proof.ts';
import { wantsAnotherFile } from './file-match.ts';

const MAX_CRITERIA = 8;
/** How many unproved "done" replies and needless questions are sent back, counted together. */
export const MAX_DONE_REFUSALS = 2;

export type CriterionOrigin = 'request' | 'model';

export interface GoalCriterion {
  id: string;
  text: string;
  /** Null when only the model can judge it. */
  proof: CriterionProof | null;
  status: 'open' | 'met' | 'blocked';
  /** The id of the evidence that met it. */
  metBy: string[];
  origin: CriterionOrigin;
  phase: GoalPhase;
  /**
   * A pattern read it from the request, and the goal that the model wrote does not have it; or the person has said more
   * since.
   */
  doubted?: boolean;
  /** Why it was given up. */
  note?: string;
}

export interface GoalEvidence {
  id: string;
  claim: string;
  /** What the model says never counts. */
  source: 'filesystem' | 'tool' | 'dom' | 'transition' | 'model';
  /** The number of the step it came from, counted from 1. */
  at: number;
  proves: ProofKind | null;
  /** In lower case. */
  needle?: string;
  detail?: string;
  /** Of a file that was only copied: what it is called there. */
  copyOf?: string;
  /** The program sees to it, and it is not there yet. */
  isUnderWay?: boolean;
}

export type NewEvidence = Omit<GoalEvidence, 'id' | 'proves'> & { proves?: ProofKind | null };

const ENTITY_TYPES = ['person', 'conversation', 'message', 'media', 'file', 'place', 'thing'] as const;
export type EntityType = (typeof ENTITY_TYPES)[number];

export interface GoalEntity {
  id: string;
  type: EntityType;
  identity: string;
  /** Never located; on the current screen; located before, but not on this screen. */
  status: 'named' | 'found' | 'lost';
  /** Its element number on the current screen. */
  ref?: number;
  /** The screen line that it matched. */
  seenAs?: string;
}

const ARTIFACT_LADDER = ['EXPECTED', 'EXISTS', 'VERIFIED', 'ATTACHED', 'SENT', 'FAILED'] as const;
export type ArtifactStatus = (typeof ARTIFACT_LADDER)[number];

export interface GoalArtifact {
  id: string;
  filename: string;
  path: string;
  bytes: number;
  status: ArtifactStatus;
  at: number;
}

export interface RunGoal {
  task: string;
  outcome: string;
  criteria: GoalCriterion[];
  entities: GoalEntity[];
  artifacts: GoalArtifact[];
  evidence: GoalEvidence[];
  doneRefusals: number;
  /** One counter for every kind of id. */
  seq: number;
}

export function newGoal(task: string): RunGoal {
  return {
    task,
    outcome: '',
    criteria: [],
    entities: [],
    artifacts: [],
    evidence: [],
    doneRefusals: 0,
    seq: 0,
  };
}

const nextId = (goal: RunGoal, prefix: string) => `${prefix}${++goal.seq}`;

/** The words of a text in any script. A text without words (an emoji, say) stands for itself. */
function wordsKey(text: string): string {
  return (
    text
      .toLowerCase()
      .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
      .trim() || text
  );
}

/** Whether what proves the one condition proves the other. */
function hasSameProof({ text, proof }: Pick<GoalCriterion, 'text' | 'proof'>, other: GoalCriterion): boolean {
  if (!proof || other.proof?.kind !== proof.kind || other.proof.needle !== proof.needle) return false;
  return proof.kind !== 'file' || !wantsAnotherFile(text, other.text);
}

/** The condition with the same words, or else the same proof. */
export function criterionLike(
  { criteria }: RunGoal,
  { text, proof }: Pick<GoalCriterion, 'text' | 'proof'>,
): GoalCriterion | undefined {
  return (
    criteria.find((other) => wordsKey(other.text) === wordsKey(text)) ??
    criteria.find((other) => hasSameProof({ text, proof }, other))
  );
}

/** Gives the condition that is already there when the words or the proof are the same; null when there is no room. */
export function addCriterion(
  goal: RunGoal,
  input: { text: string; proof?: CriterionProof | null; origin?: CriterionOrigin; phase?: GoalPhase },
): GoalCriterion | null {
  const { proof = null, origin = 'model', phase = 'EXECUTE' } = input;
  const text = input.text.trim();
  if (!text) return null;
  const known = criterionLike(goal, { text, proof });
  if (known) return known;
  if (goal.criteria.length >= MAX_CRITERIA) return null;
  const criterion: GoalCriterion = {
    id: nextId(goal, 'c'),
    text,
    proof,
    status: 'open',
    metBy: [],
    origin,
    phase,
  };
  goal.criteria.push(criterion);
  return criterion;
}

/** "No, to Sara instead": whether it still holds as it is written, the model will say. */
export function doubtOpenCriteria({ criteria }: RunGoal): void {
  for (const criterion of criteria) if (criterion.status === 'open') criterion.doubted = true;
}

export function addEvidence(
  goal: RunGoal,
  { claim, source, at, proves = null, needle, detail, copyOf, isUnderWay }: NewEvidence,
): GoalEvidence {
  const evidence: GoalEvidence = {
    id: nextId(goal, 'e'),
    claim,
    source,
    at,
    proves,
    ...(needle && { needle: needle.toLowerCase() }),
    ...(detail && { detail }),
    ...(copyOf && { copyOf }),
    ...(isUnderWay && { isUnderWay }),
  };
  goal.evidence.push(evidence);
  return evidence;
}

export function addEntity(goal: RunGoal, input: { type: EntityType; identity: string }): GoalEntity | null {
  const identity = input.identity.trim();
  if (!identity) return null;
  const known = goal.entities.find((other) => wordsKey(other.identity) === wordsKey(identity));
  if (known) return known;
  const entity: GoalEntity = { id: nextId(goal, 'n'), type: input.type, identity, status: 'named' };
  goal.entities.push(entity);
  return entity;
}

/** Element numbers hold for one reading of the screen only, so they are dropped before the next. */
export function forgetRefs(goal: RunGoal): void {
  for (const entity of goal.entities) {
    delete entity.ref;
    delete entity.seenAs;
    if (entity.status === 'found') entity.status = 'lost';
  }
}

export function placeEntity(goal: RunGoal, entityId: string, place: { ref: number; line: string }): void {
  const entity = goal.entities.find(({ id }) => id === entityId);
  if (!entity) return;
  entity.ref = place.ref;
  entity.seenAs = place.line;
  entity.status = 'found';
}

/** For an entity that several lines match: it is not gone, but nobody knows which one it is. */
export function unplaceEntity(goal: RunGoal, entityId: string): void {
  const entity = goal.entities.find(({ id }) => id === entityId);
  if (entity?.status === 'lost') entity.status = 'named';
}

function artifactAt({ artifacts }: RunGoal, path: string): GoalArtifact | undefined {
  return artifacts.find((known) => known.path.toLowerCase() === path.toLowerCase());
}

export function addArtifact(
  goal: RunGoal,
  { filename, path, bytes, at }: Pick<GoalArtifact, 'filename' | 'path' | 'bytes' | 'at'>,
): GoalArtifact {
  const known = artifactAt(goal, path);
  if (known) {
    known.bytes = bytes;
    return known;
  }
  const artifact: GoalArtifact = { id: nextId(goal, 'a'), filename, path, bytes, status: 'EXISTS', at };
  goal.artifacts.push(artifact);
  return artifact;
}

/** For a file that was deleted or moved away. Gives what was known of it. */
export function dropArtifact(goal: RunGoal, path: string): GoalArtifact | undefined {
  const gone = artifactAt(goal, path);
  goal.artifacts = goal.artifacts.filter((artifact) => artifact !== gone);
  return gone;
}

/** A file climbs one rung at a time. It can fail from any rung, and nothing comes after that. */
export function advanceArtifact(goal: RunGoal, artifactId: string, status: ArtifactStatus): boolean {
  const artifact = goal.artifacts.find(({ id }) => id === artifactId);
  if (!artifact) return false;
  const nextRung = ARTIFACT_LADDER[ARTIFACT_LADDER.indexOf(artifact.status) + 1];
  if (status !== 'FAILED' && status !== nextRung) return false;
  artifact.status = status;
  return true;
}
