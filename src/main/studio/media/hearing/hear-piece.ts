// One piece of a recording through speech-to-text, by the same road as a meeting's.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { DEFAULT_WHISPER_MODEL } from '../../../../shared/settings/defaults.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { transcribeChunk } from '../../../personal/meetings/transcription/transcribe-chunk.ts';

export interface HeardPiece {
  segments: MeetSegment[];
  /** As the service reported it. */
  language?: string;
  /** Why there are no words, as a clause. Without it, nothing was said. */
  failure?: string;
}

/** `from` and `to` are where the piece lies, in ms. Throws when the service refuses the sign-in. */
export async function hearPiece(
  audio: Uint8Array,
  mimeType: 'audio/wav' | 'audio/webm',
  { from, to }: { from: number; to: number },
  signal?: AbortSignal,
): Promise<HeardPiece> {
  const settings = getSettings();
  const heard: HeardPiece = { segments: [] };
  heard.segments = await transcribeChunk(
    settings,
    {
      audio,
      mimeType,
      offsetMs: from,
      durationMs: to - from,
      channel: 'mic',
      onLanguage: (language) => (heard.language = language),
      onFailure: ({ reason }) => (heard.failure = fillPlaceholders(reason).replace(/\.$/, '')),
    },
    settings.whisperModel || DEFAULT_WHISPER_MODEL,
    signal,
  );
  return heard;
}

/** The same, but a refused sign-in is one more failure: what the other pieces gave is kept. */
export async function hearOrExplain(...piece: Parameters<typeof hearPiece>): Promise<HeardPiece> {
  try {
    return await hearPiece(...piece);
  } catch (error) {
    return { segments: [], failure: errorMessage(error).replace(/\.$/, '') };
  }
}
