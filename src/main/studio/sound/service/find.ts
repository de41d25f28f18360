// Answers one search for a sound or for music: from the user's folders, the free catalogue and outside libraries.
import { sum } from '../../../../shared/basics/numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { MusicLimits } from '../../video-projects/slots.ts';
import { type CatalogHit } from '../catalogue/hits.ts';
import { searchCatalog } from '../catalogue/search.ts';
import type { SoundEntry } from '../library/entry.ts';
import { entriesWithin } from '../library/library.ts';
import { makeBrief } from '../music/make-brief.ts';
import { rankMusic } from '../music/rank-music.ts';
import type { MusicPick } from '../music/score-track.ts';
import { briefFromWords, type MusicBrief } from '../music/words-brief.ts';
import { rankEntries } from '../ranking/rank-entries.ts';
import { layersOf, type MomentKind } from '../rules/moments.ts';
import { queryFor, rankSources, type SoundSource, type WantedKind } from '../sources.ts';
import type { CueLayer } from '../spotting/spot.ts';
import { tasteBoost } from '../taste/boost.ts';
import { type Mode, type NoteName, parseKey } from '../theory/notes.ts';
import { myServices } from './my-services.ts';

const USUAL_SECONDS = 60;
const PER_LAYER = 5;
const MOST_HITS = 8;
const MOST_LINKS = 8;

export const PLACES = ['mine', 'free', 'anywhere'] as const;

export interface FindRequest extends MusicLimits {
  what: string;
  /** Guessed from the words when it is left out. */
  kind?: WantedKind;
  moment?: MomentKind;
  seconds?: number;
  bpm?: number;
  /** Such as "F minor". */
  key?: string;
  where?: (typeof PLACES)[number];
  commercial?: boolean;
  underSpeech?: boolean;
  /** False reads the brief of music from the words alone. */
  model?: boolean;
}

export interface SoundLink extends Pick<SoundSource, 'name' | 'access' | 'commercial' | 'filters'> {
  url: string;
  /** The user has the service. */
  mine: boolean;
}

export interface FindResult {
  brief: MusicBrief | null;
  kind: WantedKind;
  layers: CueLayer[];
  music: MusicPick[];
  online: CatalogHit[];
  onlineError?: string;
  links: SoundLink[];
  query: string;
}

/** The first that matches wins. */
const KIND_WORDS: readonly (readonly [pattern: RegExp, kind: WantedKind])[] = [
  [/\bloops?\b/, 'loops'],
  [/\b(?:sample|one-shot|oneshot|kick|snare|hi-hat|hihat|808|clap|vocal chop|preset)\b/, 'samples'],
  [/\b(?:ambience|ambient sound|room tone|atmos|background noise|crowd|city|forest|rain)\b/, 'ambience'],
  [
    /\b(?:music|song|track|beat|bed|score|soundtrack|instrumental|lofi|cinematic music)\b|موسيقى|مزيكا/,
    'music',
  ],
];

export function guessKind(text: string): WantedKind {
  const words = text.toLowerCase();
  return KIND_WORDS.find(([pattern]) => pattern.test(words))?.[1] ?? 'sfx';
}

const WRITTEN_KEY =
  /(?<![\p{L}\p{N}])([A-G](?:#|♯|b|♭)?)\s*(m|[Mm]aj(?:or)?|[Mm]in(?:or)?)?(?![\p{L}\p{N}#♯♭])/u;

/** Without a mode word there is no mode. */
export function requestedKey(text: string): { key: NoteName | null; mode: Mode | null } {
  const [, note = '', word = ''] = WRITTEN_KEY.exec(text) ?? [];
  if (!note) return parseKey(text) ?? { key: null, mode: null };
  const mode = /^m(?:in|$)/i.test(word) ? 'minor' : word ? 'major' : null;
  return { key: parseKey(note)?.key ?? null, mode };
}

type Found = Pick<FindResult, 'brief' | 'layers' | 'music' | 'query'>;

async function findMusic(request: FindRequest, entries: readonly SoundEntry[]): Promise<Found> {
  const { what, seconds, underSpeech, model = true, signal } = request;
  const brief = model
    ? await makeBrief({ request: what, durationSec: seconds }, { signal })
    : briefFromWords(what, seconds);
  const context = {
    brief,
    durationSec: seconds ?? USUAL_SECONDS,
    cuts: [],
    speechFrac: underSpeech === false ? 0 : 0.5,
  };
  const words = [...brief.styles.slice(0, 4), ...brief.mood, ...(brief.instrumental ? ['instrumental'] : [])];
  return {
    brief,
    layers: [],
    music: await rankMusic(entries, context, { taste: tasteBoost }),
    query: words.join(' ') || what,
  };
}

async function findLayers(
  request: FindRequest,
  entries: readonly SoundEntry[],
  kind: WantedKind,
): Promise<CueLayer[]> {
  const { what, moment, seconds, bpm, key = '', underSpeech = false } = request;
  const words = splitWords(what);
  const common = { durationSec: seconds, underSpeech };
  const layers = moment ? layersOf(moment, underSpeech) : [];
  if (!moment || layers.length === 0) {
    const wanted = kind === 'ambience' ? 'ambience' : kind === 'loops' ? 'loop' : null;
    const asked = { ...common, words, kind: wanted, bpm, ...requestedKey(key) } as const;
    return [
      { role: 'transient', want: what, picks: await rankEntries(entries, asked, { taste: tasteBoost }) },
    ];
  }
  const found: CueLayer[] = [];
  for (const layer of layers) {
    const asked = { ...common, words: [...words, ...layer.words], moment, layer };
    const picks = await rankEntries(entries, asked, { limit: PER_LAYER, taste: tasteBoost });
    found.push({ role: layer.role, want: layer.want, picks });
  }
  return found;
}

const IN_CATALOGUE: readonly WantedKind[] = ['music', 'sfx', 'ambience'];

async function findOnline(query: string, kind: WantedKind, { commercial, signal }: FindRequest) {
  if (!IN_CATALOGUE.includes(kind)) return { online: [] };
  const { ok, results, error } = await searchCatalog(query, {
    commercial,
    category: kind === 'music' ? 'music' : 'sound_effect',
    pageSize: MOST_HITS,
    signal,
  });
  return { online: results.slice(0, MOST_HITS), ...(!ok && { onlineError: error }) };
}

function linksFor(query: string, kind: WantedKind, commercial = true): SoundLink[] {
  const mine = myServices();
  const words = splitWords(query);
  return rankSources(kind, { mine, commercial })
    .slice(0, MOST_LINKS)
    .map((source) => {
      const { id, name, access, commercial: mayBeSold, filters } = source;
      const url = source.search(queryFor(source, words, kind), kind);
      return { name, url, access, commercial: mayBeSold, mine: mine.includes(id), filters };
    });
}

export async function find(request: FindRequest): Promise<FindResult> {
  const { what, kind = guessKind(what), where = 'anywhere', commercial, mayRead } = request;
  const entries = where === 'free' ? [] : await entriesWithin(mayRead);
  const found: Found =
    kind === 'music'
      ? await findMusic(request, entries)
      : { brief: null, music: [], query: what, layers: await findLayers(request, entries, kind) };
  return {
    ...found,
    kind,
    ...(where === 'mine' ? { online: [] } : await findOnline(found.query, kind, request)),
    links: where === 'anywhere' ? linksFor(found.query, kind, commercial) : [],
  };
}

export const countPicks = ({ layers, music }: Pick<FindResult, 'layers' | 'music'>) =>
  music.length + sum(layers.map(({ picks }) => picks.length));
