// Records what a voice reads in a video.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { type Gender, voiceFor } from '../../../../shared/speech/voices.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { type SpokenClip, synthesizeVoiceover } from '../../video-render/voice/voiceover.ts';
import { paceToFit } from '../../video/timing/voice-pace.ts';
import type { SpokenLines } from './project-files.ts';

const log = logger('video');

/** What became of the lines for a voice. */
export interface VoiceOutcome {
  /** How many are heard. */
  heard: number;
  /** How many could not be recorded. */
  missing: number;
  /** Why; empty when none is missing. */
  why: string;
  /** Whose voice it is, where that is known. */
  gender?: Gender;
  /** Somebody else's was asked for, which its language does not have. */
  isOther?: boolean;
}

const isSpoken = ({ vo }: Storyboard['scenes'][number]) => Boolean(vo?.trim());

interface Recording {
  /** The video's folder. */
  dir: string;
  signal?: AbortSignal;
  pace: number;
}

/** Those that no voice could speak are missing. Throws only when stopped. */
async function recordLines(
  { meta, scenes }: Pick<Storyboard, 'meta' | 'scenes'>,
  { dir, signal, pace }: Recording,
): Promise<{ lines: SpokenLines } & VoiceOutcome> {
  const { gender, speed } = meta.voice ?? {};
  const { agentVoiceName, agentVoiceSpeed } = getSettings();
  const voice = voiceFor(meta.lang.slice(0, 2), agentVoiceName, gender);
  let why = '';
  const onSilent = (reason: string) => (why = reason);
  const clips = await synthesizeVoiceover(
    { scenes },
    { dir, signal, onSilent, voice: voice?.id, speed: pace * (speed ?? (Number(agentVoiceSpeed) || 1)) },
  ).catch((error: unknown) => {
    signal?.throwIfAborted();
    log.warn(`the voice lines could not be recorded: ${errorMessage(error)}`);
    onSilent(errorMessage(error));
    return new Map<string, SpokenClip>();
  });
  const lines = scenes.flatMap(({ id, vo = '' }) => {
    const clip = clips.get(id);
    return clip ? [[id, { path: clip.path, durSec: clip.durSec, text: vo, pace }] as const] : [];
  });
  const missing = scenes.length - lines.length;
  const isKnown = [...clips.values()].every(({ engine }) => engine === 'agent-voice');
  return {
    lines: Object.fromEntries(lines),
    heard: lines.length,
    missing,
    why: missing > 0 ? why : '',
    ...(isKnown &&
      voice && { gender: voice.gender, isOther: gender !== undefined && gender !== voice.gender }),
  };
}

/**
 * Records the lines that `earlier` does not have, and all of them anew where only another pace keeps the length that was
 * asked for. One that cannot be recorded keeps its earlier recording.
 */
export async function recordVoice(
  storyboard: Storyboard,
  {
    earlier = {},
    isNewVoice = false,
    ...recording
  }: Omit<Recording, 'pace'> & { earlier?: SpokenLines; isNewVoice?: boolean },
): Promise<{ lines: SpokenLines } & VoiceOutcome> {
  const { meta } = storyboard;
  const spoken = storyboard.scenes.filter(isSpoken);
  const known = spoken.flatMap(({ id }) => (earlier[id] ? [[id, earlier[id]] as const] : []));
  const pace = (!isNewVoice && known[0]?.[1].pace) || 1;
  const changed = spoken.filter(({ id, vo }) => isNewVoice || earlier[id]?.text !== vo);
  const { lines, ...outcome } = await recordLines({ meta, scenes: changed }, { ...recording, pace });
  const recorded = { ...Object.fromEntries(known), ...lines };
  const heard = Object.keys(recorded).length;
  const fitting = paceToFit(storyboard, new Map(Object.entries(recorded)), pace);
  if (fitting === pace || outcome.missing > 0) return { ...outcome, heard, lines: recorded };
  const again = await recordLines({ meta, scenes: spoken }, { ...recording, pace: fitting });
  return { ...again, heard, lines: { ...recorded, ...again.lines } };
}
