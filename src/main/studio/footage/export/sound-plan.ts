// What is heard in an export: the recording's own sound, cut like its picture, with music under it.
import type { EDL, FootageMusic } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { musicSpans, type ResolvedEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import type { LeastLoudness, PartLevel } from '../../../../shared/video-render/port-messages.ts';
import { musicTrack } from '../../video-render/export/music-track.ts';
import type { ExportAudio } from '../../video-render/export/request.ts';
import { sentencesOf, type Span, speechSpans } from '../../video-render/export/speech-spans.ts';

/** A shorter fade would be heard as a click. */
const LEAST_FADE_MS = 4;
/** The room is heard up to the end, and would break off. */
const SOFT_END_MS = 200;
const VOICE = 'voice';

/** As phones and sites expect it. What is to be louder goes as far as they play it. */
const [USUAL_LUFS, LOUD_LUFS] = [-16, -14];
/** Far enough for a voice at the other end of a room. Where nobody speaks, it may be meant to be quiet. */
const MOST_LIFT_DB = { speech: 45, other: 15, underMusic: 0 };

/** What is louder, with the gain that was asked for, stays so. */
function leastLoudness({ gainDb, music }: EDL['audio'], isSpeech: boolean): LeastLoudness {
  const kind = isSpeech || gainDb > 0 ? 'speech' : music ? 'underMusic' : 'other';
  return { lufs: Math.min(LOUD_LUFS, USUAL_LUFS + gainDb), mostDb: MOST_LIFT_DB[kind] };
}

/** A voice that was recorded alone is heard as a recording's own would be. */
function voiceAlone(
  { audio }: EDL,
  { path, voiceMs = 0 }: FootageMusic,
  { segments, fps }: ResolvedEdl,
): Pick<ExportAudio, 'sources' | 'segments'> {
  const last = segments.at(-1);
  const seconds = last ? (last.startFrame + last.frames) / fps : 0;
  const times = { at: 0, from: 0, to: Math.min(voiceMs / 1000, seconds) };
  return {
    sources: [{ key: VOICE, path, least: leastLoudness(audio, true) }],
    segments: [
      { key: VOICE, ...times, gain: 10 ** (audio.gainDb / 20), dialog: true, fadeMs: audio.crossfadeMs },
    ],
  };
}

/** In the video, as far as they are played. */
function partsOf({ audio: { levels = [] } }: EDL, key: string, { segments }: ResolvedEdl): PartLevel[] {
  const played = segments.filter(({ sourceId }) => sourceId === key);
  const parts: PartLevel[] = [];
  for (const { inMs, outMs, recStartMs } of played)
    for (const level of levels.filter(({ sourceId }) => sourceId === key)) {
      const [from, to] = [Math.max(inMs, level.inMs), Math.min(outMs, level.outMs)];
      if (to <= from) continue;
      const [start, end] = [from, to].map((ms) => (recStartMs + ms - inMs) / 1000) as [number, number];
      const gain = 10 ** (level.gainDb / 20);
      const last = parts.at(-1);
      // A part that a cut goes through is heard as one.
      if (last?.gain === gain && start - last.end < 0.001) last.end = end;
      else parts.push({ start, end, gain });
    }
  return parts;
}

/** The captions have to be resolved, because they tell when someone talks. */
export function footageAudio(edl: EDL, resolved: ResolvedEdl): ExportAudio {
  const { sfx, gainDb, crossfadeMs, muted = [] } = edl.audio;
  const heard = edl.sources.filter(({ hasAudio }) => hasAudio);
  const half = Math.max(0, crossfadeMs) / 2000;
  const last = resolved.segments.length - 1;
  const segments = resolved.segments.flatMap(({ sourceId: key, startFrame, inMs, outMs, cutMs }, index) => {
    const source = heard.find(({ id }) => id === key);
    if (!source) return [];
    const gain = 10 ** (gainDb / 20);
    // Half a frame more would be heard as the beginning of the "um" that was cut.
    const until = index === last ? Math.min(cutMs, outMs) : cutMs;
    const [at, from, to] = [startFrame / resolved.fps, inMs / 1000, until / 1000];
    // Neighbours overlap by the length of the fade between them.
    const lead = index === 0 ? 0 : Math.min(half, from);
    const tail = index === last ? 0 : half;
    const [start, end] = [from - lead, to + tail];
    const whole = { sourceId: key, inMs: 1000 * start, outMs: 1000 * end };
    return playedPieces({ ranges: [whole], cuts: muted }, 0).map((piece) => {
      const first = piece.inMs / 1000;
      const times = { at: at - lead + first - start, from: first, to: piece.outMs / 1000 };
      const fadeMs = Math.max(LEAST_FADE_MS, crossfadeMs);
      const isEnd = index === last && piece.outMs === whole.outMs;
      return { key, ...times, gain, dialog: true, fadeMs, ...(isEnd && { fadeOutMs: SOFT_END_MS }) };
    });
  });
  const { music } = edl.audio;
  if (music?.voiceMs && segments.length === 0)
    return { sfx, fades: edl.fades, ...voiceAlone(edl, music, resolved) };
  const words = resolved.captions.flatMap((caption) => caption.words);
  const spoken = words.map(({ s, e }): Span => [s / 1000, e / 1000]);
  const speech = speechSpans(spoken);
  const sentences = sentencesOf(words);
  return {
    sfx,
    fades: edl.fades,
    sources: heard.map(({ id: key, path }) => ({
      key,
      path,
      least: { ...leastLoudness(edl.audio, speech.length > 0), sentences },
      parts: partsOf(edl, key, resolved),
    })),
    segments,
    tracks: music ? musicSpans(edl, resolved).map((span) => musicTrack(music, span)) : [],
    // Without a word, music is not to go down under the wind.
    ...(segments.length > 0 && { speech }),
  };
}
