// Naming the song that plays, and putting songs on. See docs/studio/music.md.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { FLAGS } from '../../core/machine/flags.ts';
import { spokenBranches } from '../../dictation/slots.ts';
import { songKey } from '../../shell/hotkeys/slots.ts';
import { decodeRecording } from '../../speech/transcription/slots.ts';
import { registerMusicHandlers } from './handlers.ts';
import { stopLibrary } from './library/library.ts';
import { closeEar, decodeAudioFile, registerEar } from './listening/ear.ts';
import { nameSong, runningLookup } from './naming/name-song.ts';
import { songStatus } from './naming/song-circle.ts';
import { stopSigner } from './shazam/signer.ts';
import { songBranch } from './spoken/take-requests.ts';
import { favoritesTool } from './tools.ts';

/** Gives the undo of its tool, for a process that outlives the program. */
export function registerMusic(): Unsubscribe {
  registerEar();
  decodeRecording.fill((recording) => decodeAudioFile(recording));
  registerMusicHandlers();
  spokenBranches.fill('song', songBranch);
  songKey.fill({
    runningLookup,
    showFailed: (text) => songStatus(text, 'failed'),
    nameSong: () => void nameSong(),
  });
  return registerTools(FLAGS.winTools ? [favoritesTool] : []);
}

export function stopMusic(): void {
  runningLookup()?.abort();
  stopSigner();
  stopLibrary();
  closeEar();
}
