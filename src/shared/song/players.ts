// The services that can play a song, in the order in which they are offered.

export const PLAYER_LABEL = {
  spotify: 'Spotify',
  apple: 'Apple Music',
  ytmusic: 'YouTube Music',
  youtube: 'YouTube',
  anghami: 'Anghami',
  deezer: 'Deezer',
  soundcloud: 'SoundCloud',
} as const;

export type SongPlayer = keyof typeof PLAYER_LABEL;
