// Outside libraries of sound and music. The program only links to their search pages: the user searches and downloads
// there, under an account of their own.
import { outsideAddress } from '../../core/net/addresses.ts';

export const SOUND_KINDS = ['sfx', 'music', 'samples', 'loops', 'ambience'] as const;
export type WantedKind = (typeof SOUND_KINDS)[number];

export interface SoundSource {
  id: string;
  name: string;
  site: string;
  /** Its main kind comes first. */
  kinds: readonly WantedKind[];
  access: 'subscription' | 'free' | 'free-account';
  license: string;
  commercial: boolean;
  /** As its site names them. */
  filters: readonly string[];
  /** Its own search page. */
  search(query: string, kind: WantedKind): string;
}

const encoded = encodeURIComponent;

function slug(query: string): string {
  return query
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

type SearchPath = (query: string, kind: WantedKind) => string;

function source(
  [id, name, site]: readonly [id: string, name: string, site: string],
  kinds: readonly WantedKind[],
  access: SoundSource['access'],
  license: string,
  filters: string,
  path: SearchPath,
  { host = `www.${site}`, commercial = true } = {},
): SoundSource {
  return {
    id,
    name,
    site,
    kinds,
    access,
    license,
    commercial,
    filters: filters.split(', '),
    search: (query, kind) => `https://${host}${path(query, kind)}`,
  };
}

/** One page for sound effects, and another for music. */
const byKind =
  (effects: SearchPath, music: SearchPath): SearchPath =>
  (query, kind) =>
    kind === 'sfx' ? effects(query, kind) : music(query, kind);

export const SOURCES: readonly SoundSource[] = [
  source(
    ['epidemic', 'Epidemic Sound', 'epidemicsound.com'],
    ['music', 'sfx'],
    'subscription',
    'Covered by your plan for the channels and projects the plan names.',
    'mood, genre, BPM, length, vocals / instrumental, stems',
    byKind(
      (query) => `/sound-effects/search/?term=${encoded(query)}`,
      (query) => `/music/search/?term=${encoded(query)}`,
    ),
  ),
  source(
    ['artlist', 'Artlist', 'artlist.io'],
    ['music', 'sfx'],
    'subscription',
    'Lifetime use for projects made while subscribed (check your plan for client work).',
    'mood, video theme, genre, instrument, vocals, BPM, length',
    byKind(
      (query) => `/sfx/search?terms=${encoded(query)}`,
      (query) => `/royalty-free-music/search?terms=${encoded(query)}`,
    ),
    { host: 'artlist.io' },
  ),
  source(
    ['musicbed', 'Musicbed', 'musicbed.com'],
    ['music'],
    'subscription',
    'Licensed by plan or per song; strong for film and brand work.',
    'mood, energy, genre, instrument, vocals',
    (query) => `/search?q=${encoded(query)}`,
  ),
  source(
    ['envato', 'Envato Elements', 'elements.envato.com'],
    ['music', 'sfx'],
    'subscription',
    'Each download is licensed to one named project while subscribed.',
    'category, tempo, length, vocals',
    byKind(
      (query) => `/sound-effects/${slug(query)}`,
      (query) => `/audio/${slug(query)}`,
    ),
    { host: 'elements.envato.com' },
  ),
  source(
    ['splice', 'Splice', 'splice.com'],
    ['samples', 'loops', 'sfx'],
    'subscription',
    'Samples are cleared for use inside your own music and productions.',
    'key, BPM, genre, instrument, one-shot / loop',
    (query) => `/sounds/search?q=${encoded(query)}`,
    { host: 'splice.com' },
  ),
  source(
    ['soundsnap', 'Soundsnap', 'soundsnap.com'],
    ['sfx', 'ambience'],
    'subscription',
    'Royalty-free for productions under your plan.',
    'category, length, library',
    (query) => `/search/audio?query=${encoded(query)}`,
  ),
  source(
    ['pixabay', 'Pixabay', 'pixabay.com'],
    ['music', 'sfx'],
    'free',
    'Free under the Pixabay Content License, commercial use allowed; some tracks carry Content ID.',
    'genre, mood, length',
    byKind(
      (query) => `/sound-effects/search/${encoded(query)}/`,
      (query) => `/music/search/${encoded(query)}/`,
    ),
    { host: 'pixabay.com' },
  ),
  source(
    ['freesound', 'Freesound', 'freesound.org'],
    ['sfx', 'ambience', 'samples', 'loops'],
    'free-account',
    'Creative Commons per sound: CC0 is free to use, CC BY needs a credit, and NC cannot be used commercially.',
    'licence, duration, tags, sample rate',
    (query) => `/search/?q=${encoded(query)}`,
    { host: 'freesound.org' },
  ),
  source(
    ['zapsplat', 'Zapsplat', 'zapsplat.com'],
    ['sfx', 'music'],
    'free-account',
    'Free with credit; paid plan removes the credit.',
    'category',
    (query) => `/?s=${encoded(query)}`,
  ),
  source(
    ['mixkit', 'Mixkit', 'mixkit.co'],
    ['sfx', 'music'],
    'free',
    'Free under the Mixkit licence, commercial use allowed.',
    'category',
    (query, kind) => `/free-${kind === 'music' ? 'stock-music' : 'sound-effects'}/${slug(query)}/`,
    { host: 'mixkit.co' },
  ),
  source(
    ['uppbeat', 'Uppbeat', 'uppbeat.io'],
    ['music', 'sfx'],
    'free-account',
    'Free tier with a credit line, paid tier without; made for YouTube and social creators.',
    'mood, genre, energy',
    (query) => `/browse/search?query=${encoded(query)}`,
    { host: 'uppbeat.io' },
  ),
  source(
    ['youtube-audio-library', 'YouTube Audio Library', 'youtube.com'],
    ['music', 'sfx'],
    'free-account',
    'Free for use in YouTube videos; some tracks need a credit.',
    'genre, mood, instrument, duration, attribution',
    () => '/audiolibrary',
  ),
  source(
    ['tiktok-cml', 'TikTok Commercial Music Library', 'ads.tiktok.com'],
    ['music'],
    'free',
    'Pre-cleared for commercial and brand use on TikTok.',
    'theme, genre, mood, length',
    (query) => `/business/creativecenter/music/pc/en?keyword=${encoded(query)}`,
    { host: 'ads.tiktok.com' },
  ),
  source(
    ['bbc', 'BBC Sound Effects', 'sound-effects.bbcrewind.co.uk'],
    ['sfx', 'ambience'],
    'free',
    'Free for personal, educational and research use (RemArc); commercial use is licensed separately.',
    'category, continent, duration',
    (query) => `/search?q=${encoded(query)}`,
    { host: 'sound-effects.bbcrewind.co.uk', commercial: false },
  ),
  source(
    ['fma', 'Free Music Archive', 'freemusicarchive.org'],
    ['music'],
    'free',
    'Creative Commons per track; check NC/ND before commercial use.',
    'genre, licence',
    (query) => `/search?quicksearch=${encoded(query)}`,
    { host: 'freemusicarchive.org', commercial: false },
  ),
  source(
    ['looperman', 'Looperman', 'looperman.com'],
    ['loops', 'samples'],
    'free-account',
    "Loops are free to use in your music; read each uploader's terms.",
    'genre, key, BPM, category',
    (query) => `/loops?keys=${encoded(query)}`,
  ),
];

const ACCESS_SCORES: Readonly<Record<SoundSource['access'], number>> = {
  free: 6,
  'free-account': 4,
  subscription: 0,
};
/** Large libraries of effects. */
const GOOD_FOR_EFFECTS = ['soundsnap', 'epidemic'];

/** Those that the user has come first. */
export function rankSources(
  kind: WantedKind,
  { mine = [], commercial = true }: { mine?: readonly string[]; commercial?: boolean } = {},
): SoundSource[] {
  const scoreOf = ({ id, kinds, access, commercial: mayBeSold }: SoundSource) =>
    (mine.includes(id) ? 100 : 0) +
    (kinds[0] === kind ? 10 : 0) -
    (commercial && !mayBeSold ? 50 : 0) +
    ACCESS_SCORES[access] +
    (kind === 'sfx' && GOOD_FOR_EFFECTS.includes(id) ? 2 : 0);
  return SOURCES.filter(({ kinds }) => kinds.includes(kind)).toSorted(
    (first, second) => scoreOf(second) - scoreOf(first),
  );
}

const FOR_MUSICIANS = ['splice', 'looperman'];
/** Says nothing of a sample. */
const FILM_WORDS = /cinematic|corporate|vlog/;

export function queryFor({ id }: SoundSource, words: readonly string[], kind: WantedKind): string {
  const cleaned = [...new Set(words.map((word) => word.trim().toLowerCase()).filter(Boolean))];
  const chosen = FOR_MUSICIANS.includes(id)
    ? cleaned.filter((word) => !FILM_WORDS.test(word)).slice(0, 3)
    : cleaned.slice(0, kind === 'music' ? 3 : 4);
  return chosen.join(' ') || (kind === 'music' ? 'instrumental' : 'whoosh');
}

/** A web search of the service's site, should its own page have moved. */
export function fallbackUrl({ site }: SoundSource, query: string): string {
  return `${outsideAddress('googleSearch')}?q=${encoded(`site:${site} ${query}`)}`;
}
