// The transcript with its speakers: by voice where voices were told apart, else by what the call told. Pure, because a
// long meeting's is made in a worker.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { CaptionLine } from '../captions/caption-lines.ts';
import { fuseCaptions } from '../captions/fuse.ts';
import { isSpeakerLabel } from '../people/relabel.ts';
import { assignByVoice, type VoiceContext, type VoiceDecision } from '../voices/naming/assign-by-voice.ts';
import { assignSpeakers, type AttributionDecision } from './assign.ts';
import { suppressEchoes } from './echoes.ts';

export interface TranscriptToName {
  segments: readonly MeetSegment[];
  /** In the order of their filing. */
  captions: readonly CaptionLine[];
  context: VoiceContext;
}

export interface NamedTranscript {
  /** By start. */
  segments: MeetSegment[];
  /** How many lines captions named, and how many they added. */
  captions: { named: number; added: number };
  /** One list is empty: by voice, or by what the call told. */
  byVoice: VoiceDecision[];
  bySpans: AttributionDecision[];
  /** What the microphone had heard from the loudspeakers. */
  echoes: MeetSegment[];
}

/** When only one other is in the call, and only one voice was heard there, it is theirs. */
function withOnlyOther(segments: MeetSegment[], { roster }: VoiceContext): MeetSegment[] {
  const [other, ...more] = roster.filter(({ source }) => source !== 'mic');
  const onCall = new Set(segments.flatMap(({ channel, speaker }) => (channel === 'system' ? speaker : [])));
  const [label = ''] = onCall;
  if (!other || more.length > 0 || onCall.size > 1 || !isSpeakerLabel(label)) return segments;
  const { name: speaker, personId } = other;
  return segments.map((segment) =>
    segment.channel === 'system' ? { ...segment, speaker, personId, speakerConfidence: 1 } : segment,
  );
}

export function nameSpeakers({ segments, captions, context }: TranscriptToName): NamedTranscript {
  const byVoice: VoiceDecision[] = [];
  const bySpans: AttributionDecision[] = [];
  const echoes: MeetSegment[] = [];
  const named =
    assignByVoice(segments, context, byVoice) ??
    assignSpeakers(segments, context.spans, { ...context, decisions: bySpans });
  const fused = fuseCaptions(withOnlyOther(named, context), captions, context);
  return {
    segments: suppressEchoes(fused.segments, echoes).toSorted((one, other) => one.start - other.start),
    captions: { named: fused.named, added: fused.added },
    byVoice,
    bySpans,
    echoes,
  };
}
