// Channels of music recognition and of videos.
import type { SongLibraryStatus } from '../../song/library.ts';
import type { SongCircle, SongHeard, SongSource } from '../../song/listening.ts';
import type { RecordingWords } from '../../video/footage/recording-words.ts';
import type { VideoAction, VideoActionResult } from '../../video/card-actions.ts';
import { call, send, subscription } from '../member.ts';

export const song = {
  onListen: subscription('song:listen').typed<[id: string, ms: number]>(),
  onCancel: subscription('song:cancel').typed<[id: string]>(),
  chunk: send('song:chunk', 'captureId', 'source', 'samples').typed<
    [id: string, source: SongSource, samples: Float32Array]
  >(),
  heard: send('song:heard', 'captureId', 'captures').typed<[id: string, heard: SongHeard]>(),
  failed: send('song:failed', 'captureId', 'error').typed<[id: string, error: string]>(),
  onDecode: subscription('song:decode').typed<[id: string, bytes: Uint8Array]>(),
  decoded: send('song:decoded', 'decodeId', 'samples', 'error').typed<
    [id: string, samples: Float32Array | null, error?: string]
  >(),
  library: call('song:library').typed<[], SongLibraryStatus>(),
  pickLibrary: call('song:pick-library').typed<[], SongLibraryStatus>(),
  indexLibrary: call('song:index-library').typed<[], SongLibraryStatus>(),
  /** How many songs are remembered. */
  remembered: call('song:remembered').typed<[], number>(),
  forget: call('song:forget').typed<[], void>(),
  onCircle: subscription('song:circle').typed<[circle: SongCircle]>(),
};

export const video = {
  media: call('video:media', 'videoKind', 'videoId').typed<
    [kind: string, id: string],
    Uint8Array<ArrayBuffer> | null
  >(),
  act: call('video:act', 'videoKind', 'videoId', 'action').typed<
    [kind: string, id: string, action: VideoAction],
    VideoActionResult
  >(),
};

/** The words of a recording that is edited. */
export const footage = {
  /** Opens their page. */
  show: call('footage:show', 'id').typed<[id: string]>(),
  words: call('footage:words', 'id').typed<[id: string], RecordingWords | null>(),
  cut: call('footage:cut', 'id', 'words', 'isCut').typed<
    [id: string, words: number[], isCut: boolean],
    { ok: boolean }
  >(),
  step: call('footage:step', 'id', 'direction').typed<
    [id: string, direction: 'undo' | 'redo'],
    { ok: boolean }
  >(),
  /** Ends when it is saved. */
  save: call('footage:save', 'id').typed<[id: string]>(),
  onChanged: subscription('footage:changed').typed<[]>(),
};
