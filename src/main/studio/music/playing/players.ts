// Where each music service is reached.
import { PLAYER_LABEL, type SongPlayer } from '../../../../shared/song/players.ts';
import { outsideAddress, type OutsideName } from '../../../core/net/addresses.ts';

interface PlayerPages {
  site: OutsideName;
  /** Of the search page, up to the query. */
  search: string;
  /** Of the liked songs, where there is a fixed page for them. */
  liked?: string;
  /** Links that open the desktop app. */
  app?: { search: string; liked: string };
}

const PAGES: Record<SongPlayer, PlayerPages> = {
  spotify: {
    site: 'spotifyPlayer',
    search: '/search/',
    liked: '/collection/tracks',
    app: { search: 'spotify:search:', liked: 'spotify:collection:tracks' },
  },
  apple: { site: 'appleMusic', search: '/search?term=', liked: '/library/songs' },
  ytmusic: { site: 'youtubeMusic', search: '/search?q=', liked: '/playlist?list=LM' },
  youtube: { site: 'youtubeSite', search: '/results?search_query=', liked: '/playlist?list=LL' },
  anghami: { site: 'anghamiPlayer', search: '/search/' },
  deezer: { site: 'deezerSite', search: '/search/' },
  soundcloud: { site: 'soundcloudSite', search: '/search/sounds?q=', liked: '/you/likes' },
};

/** A setting from elsewhere may name a service that is not in the list. */
export function playerLabel(player: string): string {
  return Object.entries(PLAYER_LABEL).find(([id]) => id === player)?.[1] ?? PLAYER_LABEL.spotify;
}

export function searchPage(player: SongPlayer, query: string): string {
  const { site, search } = PAGES[player];
  return outsideAddress(site) + search + encodeURIComponent(query);
}

/** Null for a service whose app opens no search. */
export function appSearch(player: SongPlayer, query: string): string | null {
  const { app } = PAGES[player];
  return app ? app.search + encodeURIComponent(query) : null;
}

export interface FavoritesTarget {
  uri: string;
  kind: 'app' | 'web';
  /** There is a page of liked songs. */
  favorites: boolean;
  web: string;
}

export function favoritesTarget(
  player: SongPlayer,
  where: 'app' | 'browser',
  canDriveApps = true,
): FavoritesTarget {
  const { site, liked, app } = PAGES[player];
  const web = `${outsideAddress(site)}${liked ?? '/'}`;
  const favorites = liked !== undefined;
  if (app && where === 'app' && canDriveApps) return { uri: app.liked, kind: 'app', favorites, web };
  return { uri: web, kind: 'web', favorites, web };
}
