// Outside libraries of sound and music. The program only links to their search pages: the user searches and downloads
// there, under an account of their own.

export const SOUND_KINDS = ['sfx', 'music', 'samples', 'loops', 'ambience'] as const;
export type WantedKind = (typeof SOUND_KINDS)[number];

export interface SoundSource {
  id: string;
  name: string;
  /** Its main kind comes first. */
  kinds: readonly WantedKind[];
  access: 'subscription' | 'free' | 'free-account';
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
  [id, name, host]: readonly [id: string, name: string, host: string],
  kinds: readonly WantedKind[],
  access: SoundSource['access'],
  filters: string,
  path: SearchPath,
  { commercial = true } = {},
): SoundSource {
  return {
    id,
    name,
    kinds,
    access,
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
    ['epidemic', 'Epidemic Sound', 'www.epidemicsound.com'],
    ['music', 'sfx'],
    'subscription',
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
    'mood, video theme, genre, instrument, vocals, BPM, length',
    byKind(
      (query) => `/sfx/search?terms=${encoded(query)}`,
      (query) => `/royalty-free-music/search?terms=${encoded(query)}`,
    ),
  ),
  source(
    ['musicbed', 'Musicbed', 'www.musicbed.com'],
    ['music'],
    'subscription',
    'mood, energy, genre, instrument, vocals',
    (query) => `/search?q=${encoded(query)}`,
  ),
  source(
    ['envato', 'Envato Elements', 'elements.envato.com'],
    ['music', 'sfx'],
    'subscription',
    'category, tempo, length, vocals',
    byKind(
      (query) => `/sound-effects/${slug(query)}`,
      (query) => `/audio/${slug(query)}`,
    ),
  ),
  source(
    ['splice', 'Splice', 'splice.com'],
    ['samples', 'loops', 'sfx'],
    'subscription',
    'key, BPM, genre, instrument, one-shot / loop',
    (query) => `/sounds/search?q=${encoded(query)}`,
  ),
  source(
    ['soundsnap', 'Soundsnap', 'www.soundsnap.com'],
    ['sfx', 'ambience'],
    'subscription',
    'category, length, library',
    (query) => `/search/audio?query=${encoded(query)}`,
  ),
  source(
    ['pixabay', 'Pixabay', 'pixabay.com'],
    ['music', 'sfx'],
    'free',
    'genre, mood, length',
    byKind(
      (query) => `/sound-effects/search/${encoded(query)}/`,
      (query) => `/music/search/${encoded(query)}/`,
    ),
  ),
  source(
    ['freesound', 'Freesound', 'freesound.org'],
    ['sfx', 'ambience', 'samples', 'loops'],
    'free-account',
    'licence, duration, tags, sample rate',
    (query) => `/search/?q=${encoded(query)}`,
  ),
  source(
    ['zapsplat', 'Zapsplat', 'www.zapsplat.com'],
    ['sfx', 'music'],
    'free-account',
    'category',
    (query) => `/?s=${encoded(query)}`,
  ),
  source(
    ['mixkit', 'Mixkit', 'mixkit.co'],
    ['sfx', 'music'],
    'free',
    'category',
    (query, kind) => `/free-${kind === 'music' ? 'stock-music' : 'sound-effects'}/${slug(query)}/`,
  ),
  source(
    ['uppbeat', 'Uppbeat', 'uppbeat.io'],
    ['music', 'sfx'],
    'free-account',
    'mood, genre, energy',
    (query) => `/browse/search?query=${encoded(query)}`,
  ),
  source(
    ['youtube-audio-library', 'YouTube Audio Library', 'www.youtube.com'],
    ['music', 'sfx'],
    'free-account',
    'genre, mood, instrument, duration, attribution',
    () => '/audiolibrary',
  ),
  source(
    ['tiktok-cml', 'TikTok Commercial Music Library', 'ads.tiktok.com'],
    ['music'],
    'free',
    'theme, genre, mood, length',
    (query) => `/business/creativecenter/music/pc/en?keyword=${encoded(query)}`,
  ),
  source(
    ['bbc', 'BBC Sound Effects', 'sound-effects.bbcrewind.co.uk'],
    ['sfx', 'ambience'],
    'free',
    'category, continent, duration',
    (query) => `/search?q=${encoded(query)}`,
    { commercial: false },
  ),
  source(
    ['fma', 'Free Music Archive', 'freemusicarchive.org'],
    ['music'],
    'free',
    'genre, licence',
    (query) => `/search?quicksearch=${encoded(query)}`,
    { commercial: false },
  ),
  source(
    ['looperman', 'Looperman', 'www.looperman.com'],
    ['loops', 'samples'],
    'free-account',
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
