// Opens a video or a sound file to read what is in it, wherever its bytes lie.
import type { Input, InputFormat, Source } from 'mediabunny';

type Library = typeof import('mediabunny');

/** Single files only. Among all that the library knows are playlists, and it would fetch whatever address one names. */
const formatsOf = (library: Library): InputFormat[] => [
  library.MP4,
  library.QTFF,
  library.MATROSKA,
  library.WEBM,
  library.WAVE,
  library.OGG,
  library.FLAC,
  library.MP3,
  library.ADTS,
  library.MPEG_TS,
];

/** Whoever opens it disposes of it. */
export async function openMedia(sourceIn: (library: Library) => Source): Promise<Input> {
  const library = await import('mediabunny');
  return new library.Input({ formats: formatsOf(library), source: sourceIn(library) });
}
