// The live meeting's transcript with its speakers.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { rosterDiagnostics, rosterFailureReason } from '../roster/diagnostics.ts';
import { type AttributionDecision, describeDecision } from '../speakers/assign.ts';
import { nameSpeakers, type NamedTranscript, type TranscriptToName } from '../speakers/name-speakers.ts';
import { nameTranscript } from '../speakers/speakers-worker.ts';
import { describeVoiceDecision } from '../voices/naming/assign-by-voice.ts';
import { matchSelf, type SelfMatch } from '../voices/voiceprint/match-self.ts';
import { loadVoiceprint } from '../voices/voiceprint/voiceprint.ts';
import type { LiveMeeting } from './live-meeting.ts';

const log = logger('meet');

export function selfIn({ roster }: LiveMeeting): { selfName: string; selfPersonId: string } {
  const self = roster.find(({ source }) => source === 'mic');
  return { selfName: self?.name ?? 'You', selfPersonId: self?.personId ?? 'self' };
}

/** Null when the user has not enrolled their voice, or nobody spoke into the microphone. */
function selfAmong({ voices }: LiveMeeting): SelfMatch | null {
  const heard = voices?.mic?.voices ?? [];
  const voiceprint = heard.length > 0 ? loadVoiceprint() : null;
  return voiceprint && matchSelf(heard, Float32Array.from(voiceprint.vector));
}

function toName(meeting: LiveMeeting): TranscriptToName {
  const { segments, captions, roster, voices, spans, openSpan } = meeting;
  return {
    segments,
    captions: [...captions.values()],
    context: {
      mic: voices?.mic ?? null,
      system: voices?.system ?? null,
      self: selfAmong(meeting),
      spans: openSpan ? [...spans, openSpan] : spans,
      roster,
      ...selfIn(meeting),
    },
  };
}

/** By start. */
export async function attributedSegments(meeting: LiveMeeting): Promise<MeetSegment[]> {
  return (await nameTranscript(toName(meeting))).segments;
}

/** At once, for what is stored while the meeting goes on. */
export function segmentsSoFar(meeting: LiveMeeting): MeetSegment[] {
  return nameSpeakers(toName(meeting)).segments;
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

/** What was said is left out of the log, also of an echo. */
function report(
  { byVoice, bySpans, captions, echoes }: NamedTranscript,
  { context }: TranscriptToName,
): void {
  if (byVoice.length > 0) {
    const scores = context.self?.scores.map(({ voice, similarity }) => `${voice} ${similarity.toFixed(2)}`);
    if (scores) log.info(`the enrolled voice against the microphone's: ${scores.join(', ')}`);
    for (const decision of byVoice) log.info(describeVoiceDecision(decision));
  } else if (FLAGS.meetRepair) reportAttribution(bySpans, context.spans.length);
  const { named, added } = captions;
  if (named + added > 0)
    log.info(`captions named ${named} line(s), and added ${added} that the recording did not hear`);
  for (const { text } of echoes)
    log.info(`dropped an echo of the call from the microphone (${text.length} characters)`);
}

/** For the Wrap. */
export async function finalSegments(meeting: LiveMeeting): Promise<MeetSegment[]> {
  const transcript = toName(meeting);
  const named = await nameTranscript(transcript);
  meeting.captionStats = named.captions;
  report(named, transcript);
  return named.segments;
}
