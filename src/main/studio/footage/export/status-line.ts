// Where an edit stands, in one line for the agent.
import path from 'node:path';
import { isOneOf } from '../../../../shared/basics/records.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { playedMs } from '../edits/operation.ts';
import { liveOf } from './live-exports.ts';

/** Less than this is only rounding. */
const LEAST_CUT_MS = 500;
const SAVING = ['rendering', 'encoding', 'verifying'] as const;

/** The exported file of the current format, when it is still there. */
export function savedFile({ exports, output }: Pick<EDL, 'exports' | 'output'>): string | null {
  const file = exports?.[output.format];
  return file && statOrNull(file)?.isFile() ? file : null;
}

function savingPart({ id }: EDL): string {
  const { state, progress = 0, error, message } = liveOf(id).status;
  if (isOneOf(state, SAVING)) return `saving ${Math.round(progress * 100)}%`;
  return state === 'failed' ? `last save failed: ${error || fillPlaceholders(message)}` : '';
}

export function statusLine(edl: EDL): string {
  const { name, sources, output, captions, overlays, audio } = edl;
  const [source] = sources;
  const played = playedMs(edl);
  const whole = source?.durationMs ?? 0;
  const file = savedFile(edl);
  const parts = [
    `"${name}" (${path.basename(source?.path ?? '')}), ${stamp(played)} of ${stamp(whole)}`,
    whole - played > LEAST_CUT_MS && `${stamp(whole - played)} cut`,
    `${output.format} ${output.width}×${output.height}`,
    captions.enabled && `captions (${captions.style ?? 'default'})`,
    overlays.length > 0 && counted(overlays.length, 'graphic'),
    audio.music && (audio.music.voiceMs ? 'a voice of its own' : 'music'),
    savingPart(edl),
    file ? `saved: ${file}` : 'not saved yet',
  ];
  return parts.filter(Boolean).join(' · ');
}
