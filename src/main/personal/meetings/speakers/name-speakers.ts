// The transcript with its speakers: by voice where voices were told apart, else by what the call told. Pure, because a
// long meeting's is made in a worker.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { CaptionLine } from '../captions/caption-lines.ts';
import { fuseCaptions } from '../captions/fuse.ts';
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

export function nameSpeakers({ segments, captions, context }: TranscriptToName): NamedTranscript {
  const byVoice: VoiceDecision[] = [];
  const bySpans: AttributionDecision[] = [];
  const echoes: MeetSegment[] = [];
  const named =
    assignByVoice(segments, context, byVoice) ??
    assignSpeakers(segments, context.spans, { ...context, decisions: bySpans });
  const fused = fuseCaptions(named, captions, context);
  return {
    segments: suppressEchoes(fused.segments, echoes).toSorted((one, other) => one.start - other.start),
    captions: { named: fused.named, added: fused.added },
    byVoice,
    bySpans,
    echoes,
  };
}
