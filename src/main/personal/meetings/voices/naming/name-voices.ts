// Gives the voices of the call their names, from what the call told while they spoke.
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import { SOURCE_WEIGHT, type SpanSource, type SpeakerSpan } from '../../speakers/spans.ts';
import { Timeline } from '../../speakers/timeline.ts';
import type { VoiceTurn } from '../records.ts';

/** How much of the speech that a voice is judged by its name must cover. */
const NAME_SHARE = 0.5;
/**
 * The call can be silent on who speaks, as while the browser's helper is away, which says nothing against a name. A voice
 * is judged by what the call told of it, but by no less than this.
 */
const LEAST_JUDGED_MS = 30 * SECOND_MS;
/** How far it must lead the next name. */
const NAME_MARGIN = 0.2;
/** A name that covers this much is as sure as its source. */
const FULL_SHARE = 0.8;

export interface VoiceName {
  name: string;
  confidence: number;
  source: SpanSource;
}

interface Evidence {
  speechMs: number;
  /** What the voice was introduced as. */
  introduced: string | null;
  /** In ms, by name. */
  covered: Map<string, { ms: number; source: SpanSource }>;
}

function addTurn(evidence: Evidence, turn: VoiceTurn, spans: Timeline<SpeakerSpan>): void {
  evidence.speechMs += turn.end - turn.start;
  for (const { name, start, end, source } of spans.overlapping(turn.start, turn.end)) {
    if (source === 'self-intro') {
      evidence.introduced ??= name;
      continue;
    }
    const known = evidence.covered.get(name) ?? { ms: 0, source };
    evidence.covered.set(name, {
      ms: known.ms + Math.min(turn.end, end) - Math.max(turn.start, start),
      source: SOURCE_WEIGHT[source] > SOURCE_WEIGHT[known.source] ? source : known.source,
    });
  }
}

function nameFrom({ speechMs, introduced, covered }: Evidence): VoiceName | null {
  const toldMs = [...covered.values()].reduce((total, { ms }) => total + ms, 0);
  const judgedMs = Math.min(speechMs, Math.max(toldMs, LEAST_JUDGED_MS));
  const [best, second] = [...covered]
    .map(([name, { ms, source }]) => ({ name, source, share: ms / Math.max(1, judgedMs) }))
    .sort((one, other) => other.share - one.share);
  if (!best)
    return introduced === null
      ? null
      : { name: introduced, confidence: SOURCE_WEIGHT['self-intro'], source: 'self-intro' };
  const { name, source, share } = best;
  if (share < NAME_SHARE || share - (second?.share ?? 0) < NAME_MARGIN) return null;
  return { name, confidence: SOURCE_WEIGHT[source] * Math.min(1, share / FULL_SHARE), source };
}

/** By voice. A voice that nobody clearly is has none. */
export function nameVoices(
  turns: readonly VoiceTurn[],
  spans: readonly SpeakerSpan[],
): Map<string, VoiceName> {
  const timeline = new Timeline(spans);
  const evidence = new Map<string, Evidence>();
  for (const turn of turns) {
    const known = evidence.get(turn.voice) ?? { speechMs: 0, introduced: null, covered: new Map() };
    evidence.set(turn.voice, known);
    addTurn(known, turn, timeline);
  }
  const names = new Map<string, VoiceName>();
  for (const [voice, heard] of evidence) {
    const name = nameFrom(heard);
    if (name) names.set(voice, name);
  }
  return names;
}
