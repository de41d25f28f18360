// Names the speaker of every line from what the call told, where voices have not been told apart.
import { SECOND_MS, minutesAndSeconds } from '../../../../shared/basics/time.ts';
import { MIN_NAMED_CONFIDENCE } from '../../../../shared/meetings/display.ts';
import type { MeetChannel, MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { matchRoster } from './match-roster.ts';
import { attribute, type SpanSource, type SpeakerSpan } from './spans.ts';
import { Timeline } from './timeline.ts';

/** How one line came by its speaker, for the log. */
export interface AttributionDecision {
  segmentId: string;
  channel: MeetChannel;
  start: number;
  /** The name that the call gave. */
  claimed: string | null;
  confidence: number;
  source: SpanSource | 'mic' | 'none';
  resolved: string;
  outcome: 'mic' | 'named' | 'below-threshold' | 'no-claim';
}

export interface AssignOptions {
  roster: readonly RosterPerson[];
  selfName: string;
  selfPersonId: string;
  /** Receives one decision for each line. */
  decisions?: AttributionDecision[];
  /** Whether all lines that nobody claimed are one unnamed speaker's. */
  repair?: boolean;
}

/** Gives out "Speaker 1", "Speaker 2" and so on. The same key always has the same label. */
export function speakerLabels(): (key: unknown) => string {
  const labels = new Map<unknown, string>();
  return (key) => {
    const label = labels.get(key) ?? `Speaker ${labels.size + 1}`;
    labels.set(key, label);
    return label;
  };
}

export function assignSpeakers(
  segments: readonly MeetSegment[],
  spans: readonly SpeakerSpan[],
  { roster, selfName, selfPersonId, decisions, repair = FLAGS.meetRepair }: AssignOptions,
): MeetSegment[] {
  const timeline = new Timeline(spans);
  const labelOf = speakerLabels();

  function decide(segment: MeetSegment): { segment: MeetSegment; decision: AttributionDecision } {
    const { id, channel, start } = segment;
    const about = { segmentId: id, channel, start };
    if (channel === 'mic') {
      const speaker = selfName || 'You';
      return {
        segment: { ...segment, speaker, personId: selfPersonId, speakerConfidence: 1 },
        decision: {
          ...about,
          claimed: speaker,
          confidence: 1,
          source: 'mic',
          resolved: speaker,
          outcome: 'mic',
        },
      };
    }
    const { name, confidence, source } = attribute(segment, timeline.overlapping(start, segment.end));
    const claim = { ...about, claimed: name, confidence, source: source ?? ('none' as const) };
    if (name !== null && confidence >= MIN_NAMED_CONFIDENCE) {
      const person = matchRoster(name, roster);
      const speaker = person?.name ?? name;
      return {
        segment: { ...segment, speaker, personId: person?.personId ?? null, speakerConfidence: confidence },
        decision: { ...claim, resolved: speaker, outcome: 'named' },
      };
    }
    // Weak claims of one name are one speaker. With no claim, a line of its own stands only without the repair.
    const speaker = labelOf(name ?? (repair ? null : segment));
    return {
      segment: { ...segment, speaker, personId: null, speakerConfidence: confidence },
      decision: { ...claim, resolved: speaker, outcome: name === null ? 'no-claim' : 'below-threshold' },
    };
  }

  return segments.map((each) => {
    const { segment, decision } = decide(each);
    decisions?.push(decision);
    return segment;
  });
}

/** Without its tag. */
export function describeDecision(decision: AttributionDecision): string {
  const { start, channel, claimed, source, confidence, resolved, outcome } = decision;
  const who = claimed === null ? 'nobody' : `"${claimed}"`;
  const at = minutesAndSeconds(Math.floor(start / SECOND_MS));
  return `${at} ${channel} — ${who} via ${source} at ${confidence.toFixed(2)} → ${resolved} (${outcome})`;
}
