// Asks a model what music a video wants. Whatever it leaves out, or when it does not answer, the words decide.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asTrimmed,
  isFiniteNumber,
  isRecord,
  oneOf,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { embeddedJson } from '../../../../shared/text/embedded-json.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { type Ask, defaultAsk } from '../../video/model/ask.ts';
import { ARCS, briefFromWords, type MusicBrief } from './words-brief.ts';

const REQUEST_CHARS = 600;
const WORDS_TRANSCRIPT_CHARS = 600;
const MODEL_TRANSCRIPT_CHARS = 2400;
const MAX_TOKENS = 2000;
const LONGEST_ITEM = 30;
const LONGEST_SUBTEXT = 80;
const MOST_ITEMS = 4;
const MOST_MERGED = 6;

export interface BriefInput {
  request: string;
  transcript?: string;
  /** When each scene begins, and what it shows first. */
  scenes?: string;
  durationSec?: number;
  cutsPerMinute?: number;
}

function userMessage({ request, transcript, scenes, durationSec, cutsPerMinute }: BriefInput): string {
  const cuts = Math.round(cutsPerMinute ?? 0);
  const lines = [
    request && `REQUEST: ${request.slice(0, REQUEST_CHARS)}`,
    durationSec && `LENGTH: ${Math.round(durationSec)}s`,
    cuts > 0 && `CUTS PER MINUTE: ${cuts}`,
    scenes && `SCENES: ${scenes}`,
    transcript && `TRANSCRIPT (start):\n${transcript.slice(0, MODEL_TRANSCRIPT_CHARS)}`,
  ];
  return lines.filter(Boolean).join('\n');
}

function items(value: unknown): string[] {
  const texts = asList(value).map((item) => toText(item).toLowerCase().trim().slice(0, LONGEST_ITEM).trim());
  return texts.filter(Boolean).slice(0, MOST_ITEMS);
}

const merged = (own: readonly string[], added: unknown) =>
  [...new Set([...own, ...items(added)])].slice(0, MOST_MERGED);

function merge(own: MusicBrief, answer: UnknownRecord, durationSec = Infinity): MusicBrief {
  const { valence, arousal, climax_sec: climax, instrumental } = answer;
  const mood = items(answer.mood);
  const hasClimax = isFiniteNumber(climax) && climax >= 0;
  return {
    mood: mood.length > 0 ? mood : own.mood,
    subtext: asTrimmed(answer.subtext).slice(0, LONGEST_SUBTEXT) || own.subtext,
    valence: isFiniteNumber(valence) ? clamp(valence, -1, 1) : own.valence,
    arousal: isFiniteNumber(arousal) ? clamp(arousal, 0, 1) : own.arousal,
    arc: oneOf(answer.arc, ARCS, own.arc),
    climaxSec: hasClimax ? Math.min(climax, durationSec || Infinity) : own.climaxSec,
    styles: merged(own.styles, answer.styles),
    avoid: merged(own.avoid, answer.avoid),
    instrumental:
      typeof instrumental === 'boolean' ? instrumental || own.avoid.includes('vocals') : own.instrumental,
    source: 'model',
  };
}

/** Never rejects because of the model. */
export async function makeBrief(
  input: BriefInput,
  { ask = defaultAsk, signal }: { ask?: Ask; signal?: AbortSignal } = {},
): Promise<MusicBrief> {
  const { request, transcript = '', durationSec } = input;
  const own = briefFromWords(`${request} ${transcript.slice(0, WORDS_TRANSCRIPT_CHARS)}`, durationSec);
  const reply = await ask({
    system: serverPrompt('sound-brief', 1),
    user: userMessage(input),
    json: true,
    maxTokens: MAX_TOKENS,
    temperature: 0.2,
    label: 'sound.brief',
    signal,
  }).catch(() => null);
  const answer = reply?.ok ? embeddedJson(reply.text) : undefined;
  return isRecord(answer) ? merge(own, answer, durationSec) : own;
}
