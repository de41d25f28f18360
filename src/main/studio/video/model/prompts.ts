// What the model is told. The wording of the rules is the server's; here the blocks of a request are put together.
import { collapseInLines } from '../../../../shared/text/strings.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import type { FormatId } from '../../../../shared/video/formats.ts';
import { SENTENCE_END, type TimedWord } from '../../../../shared/video/footage/caption-lines.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';

const VIDEO_PROMPT_IDS = {
  core: 'video-core',
  catalog: 'video-catalog',
  styles: 'video-styles',
  arcs: 'video-arcs',
  digest: 'video-digest',
  patch: 'video-patch',
  microfix: 'video-microfix',
  reask: 'video-reask',
} as const;

const MAX_AVOIDED = 20;
/** Of what is said in one clip. */
const SAID_MAX = 600;
const LABEL_MAX = 60;
const USER_WORDS_MAX = 8000;
const EARLIER_MAX = 400;

const joined = (...prompts: string[]) => prompts.join('\n\n');

export function directorSystem(): string {
  return joined(
    serverPrompt(VIDEO_PROMPT_IDS.core, 6),
    serverPrompt(VIDEO_PROMPT_IDS.catalog, 8),
    serverPrompt(VIDEO_PROMPT_IDS.styles, 2),
    serverPrompt(VIDEO_PROMPT_IDS.arcs, 1),
  );
}

export function digestSystem(): string {
  return serverPrompt(VIDEO_PROMPT_IDS.digest, 1);
}

export function patchSystem(): string {
  return joined(serverPrompt(VIDEO_PROMPT_IDS.patch, 1), serverPrompt(VIDEO_PROMPT_IDS.catalog, 8));
}

export function microfixSystem(): string {
  return serverPrompt(VIDEO_PROMPT_IDS.microfix, 2);
}

/** Opens the turn that asks for a better answer; the problems follow it. */
export function reaskLead(): string {
  return serverPrompt(VIDEO_PROMPT_IDS.reask, 1);
}

/** One part of a video that is too long for one answer. */
export interface PartDescriptor {
  /** From 1. */
  index: number;
  total: number;
  /** What earlier parts show. */
  earlier?: readonly string[];
}

/** What the video is made for. */
export interface PlanEnvironment {
  destination?: string;
  lang?: string;
  voiceover?: boolean;
  defaultFormat?: FormatId;
  /** About how many scenes are wanted. */
  scenes?: number;
  /** About how many words a voice says in them. */
  words?: number;
  part?: PartDescriptor;
}

export function envLine({
  destination,
  lang,
  voiceover,
  defaultFormat,
  scenes = 0,
  words = 0,
  part,
}: PlanEnvironment): string {
  const isPart = part !== undefined && part.total > 1;
  const earlier = (isPart && part.earlier?.join(' / ')) || '';
  const items = [
    `destination=${(destination || 'unknown').replace(/[\s,]+/g, '_')}`,
    `lang=${lang || 'en'}`,
    `voiceover=${voiceover ? 'on' : 'off'}`,
    `default_format=${defaultFormat ?? '9:16'}`,
    scenes > 0 && `scenes≈${Math.round(scenes)}`,
    words > 0 && `words≈${words}`,
    isPart && `part=${part.index}/${part.total}`,
    earlier && `earlier_parts="${cutText(earlier.replaceAll('"', "'"), EARLIER_MAX)}"`,
  ];
  return `ENV: ${items.filter(Boolean).join(', ')}`;
}

function assetSize({ kind, width, height, durationSec = 0 }: VideoAsset): string {
  if (kind === 'video') return `${Math.round(durationSec)}s`;
  return width && height ? `${width}x${height}` : '?';
}

/** Each sentence with its seconds, as a scene counts them. */
function saidIn({ words = [] }: VideoAsset): string[] {
  const sentences: TimedWord[][] = [];
  for (const word of words) {
    const last = sentences.at(-1);
    if (last && !SENTENCE_END.test(last.at(-1)?.text ?? '')) last.push(word);
    else sentences.push([word]);
  }
  const lines = sentences.map((sentence) => {
    const [from, to] = [sentence[0]?.s ?? 0, sentence.at(-1)?.e ?? 0].map((ms) => (ms / 1000).toFixed(1));
    return `${from}-${to} "${sentence.map(({ text }) => text.replace(/[|"\r\n]+/g, ' ')).join(' ')}"`;
  });
  return lines.length > 0 ? [cutText(`says ${lines.join(' ')}`, SAID_MAX)] : [];
}

export function assetsBlock(assets: readonly VideoAsset[]): string {
  const lines = assets.map((asset) => {
    const label = cutText(asset.label.replace(/[|\r\n]+/g, ' '), LABEL_MAX);
    const taken = asset.taken ? [`taken ${asset.taken}`] : [];
    return [asset.id, asset.kind, assetSize(asset), label, ...taken, ...saidIn(asset)].join('|');
  });
  return lines.join('\n');
}

/** What the user asked for, whole. Of a very long text the sentences that fit, and that there is more. */
export function userWords(text: string): string {
  if (text.length <= USER_WORDS_MAX) return text;
  const end = sentenceStart(text, USER_WORDS_MAX) || USER_WORDS_MAX;
  return `${cutText(text, end).trim()} [What follows did not fit. Say so in \`not_done\`.]`;
}

export interface DirectorBlocks {
  /** The brand kit in one line. */
  brandLine: string;
  /** Words never to use. */
  avoid: readonly string[];
  factsText: string;
  assets: readonly VideoAsset[];
  /** The ids of the pictures that come with the request, in their order. */
  seen?: readonly string[];
  env: PlanEnvironment;
  topic?: string;
  request: string;
}

export function directorUser({
  brandLine,
  avoid,
  factsText,
  assets,
  seen = [],
  env,
  topic = '',
  request,
}: DirectorBlocks): string {
  const blocks = [
    brandLine.trim(),
    avoid.length > 0 && `AVOID: ${avoid.slice(0, MAX_AVOIDED).join(', ')}`,
    `FACTS:\n${factsText.trim() || '(none: show only what you are told below)'}`,
    assets.length > 0 && `ASSETS:\n${assetsBlock(assets)}`,
    seen.length > 0 && `PICTURES: ${seen.join(', ')}, as attached`,
    envLine(env),
    // It often only repeats the request.
    !request.includes(topic) && `TOPIC: ${userWords(collapseInLines(topic))}`,
    `REQUEST: ${userWords(collapseInLines(request))}`,
  ];
  return blocks.filter(Boolean).join('\n\n');
}
