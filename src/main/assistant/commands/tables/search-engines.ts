// Where a spoken search can go.

export interface SearchEngine {
  key: string;
  label: string;
  /** The key that puts the caret into the site's own search box. */
  focusKey?: string;
  /** The encoded query is appended. */
  address: string;
}

export const GOOGLE: SearchEngine = {
  key: 'google',
  label: 'Google',
  address: 'https://www.google.com/search?q=',
};

/** The first one that a page's title names is taken for that page. */
export const SEARCH_ENGINES: readonly SearchEngine[] = [
  {
    key: 'youtube',
    label: 'YouTube',
    focusKey: 'slash',
    address: 'https://www.youtube.com/results?search_query=',
  },
  GOOGLE,
  { key: 'amazon', label: 'Amazon', address: 'https://www.amazon.com/s?k=' },
  { key: 'github', label: 'GitHub', focusKey: 'slash', address: 'https://github.com/search?q=' },
  { key: 'maps', label: 'Maps', address: 'https://www.google.com/maps/search/' },
  { key: 'reddit', label: 'Reddit', focusKey: 'slash', address: 'https://www.reddit.com/search/?q=' },
  // A title with an X in it need not be a page of X's.
  { key: 'x', label: 'X', address: 'https://x.com/search?q=' },
  { key: 'twitter', label: 'X', address: 'https://x.com/search?q=' },
  { key: 'wikipedia', label: 'Wikipedia', address: 'https://en.wikipedia.org/w/index.php?search=' },
  { key: 'spotify', label: 'Spotify', address: 'https://open.spotify.com/search/' },
];
