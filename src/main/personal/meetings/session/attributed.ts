// The transcript with its speakers: by voice where voices were told apart, else by what the call told.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { fuseCaptions } from '../captions/fuse.ts';
import { rosterDiagnostics, rosterFailureReason } from '../roster/diagnostics.ts';
import { assignSpeakers, type AttributionDecision, describeDecision } from '../speakers/assign.ts';
import { suppressEchoes } from '../speakers/echoes.ts';
import type { SpeakerSpan } from '../speakers/spans.ts';
import type { LiveMeeting } from './live-meeting.ts';

const log = logger('meet');

function spansFor({ spans, openSpan }: LiveMeeting): readonly SpeakerSpan[] {
  return openSpan ? [...spans, openSpan] : spans;
}

export function selfIn({ roster }: LiveMeeting): { selfName: string; selfPersonId: string } {
  const self = roster.find(({ source }) => source === 'mic');
  return { selfName: self?.name ?? 'You', selfPersonId: self?.personId ?? 'self' };
}

function reportAttribution(decisions: readonly AttributionDecision[], spans: number): void {
  const counts = new Map<string, number>();
  for (const { outcome } of decisions) counts.set(outcome, (counts.get(outcome) ?? 0) + 1);
  const outcomes = [...counts].map(([outcome, count]) => `${count} ${outcome}`).join(', ');
  const { attempts, withNames, lastVia } = rosterDiagnostics();
  log.info(
    `speakers: ${outcomes || 'none'}, from ${spans} span(s); ${withNames} of ${attempts} roster readings had names, last by ${lastVia}`,
  );
  const failure = rosterFailureReason();
  if (failure) log.warn(failure);
  for (const decision of decisions) log.info(describeDecision(decision));
}

function withSpeakers(meeting: LiveMeeting, final: boolean): MeetSegment[] {
  const { segments, roster, systemAudio, nameByVoice } = meeting;
  const spans = spansFor(meeting);
  const self = selfIn(meeting);
  const byVoice = nameByVoice?.(segments, { spans, roster, systemAudio, final, ...self });
  if (byVoice) return byVoice;
  const decisions: AttributionDecision[] = [];
  const named = assignSpeakers(segments, spans, { roster, decisions, ...self });
  if (final && FLAGS.meetRepair) reportAttribution(decisions, spans.length);
  return named;
}

/** By start. `final` marks the pass that is made for the Wrap. */
export function finalSegments(meeting: LiveMeeting, final = false): MeetSegment[] {
  const { captions, roster } = meeting;
  const fused = fuseCaptions(withSpeakers(meeting, final), [...captions.values()], { roster });
  if (final && captions.size > 0) {
    const { named, added } = fused;
    meeting.captionStats = { named, added };
    log.info(`captions named ${named} line(s), and added ${added} that the recording did not hear`);
  }
  return suppressEchoes(fused.segments, final).toSorted((one, other) => one.start - other.start);
}
