// What the program's start and quit need of the sound library: its tools, and music for edits.
import { registerTools } from '../../agent/tools/registry.ts';
import { hasBeat, pickMusicForEdl } from '../footage/slots.ts';
import { keptMusic, pickVideoMusic } from '../video-projects/slots.ts';
import { soundToolSpecs } from './tools.ts';

export function registerSound(): void {
  registerTools(soundToolSpecs);
  hasBeat.fill(async (path, signal) => (await import('./service/measure.ts')).keepsTime(path, signal));
  pickMusicForEdl.fill(async (edl, options) =>
    (await import('./music/choose.ts')).pickMusicForEdl(edl, options),
  );
  keptMusic.fill(async (path) => (await import('./taste/judge-music.ts')).judgeMusic(path, 'use'));
  pickVideoMusic.fill(async (video, limits) =>
    (await import('./music/choose.ts')).pickVideoMusic(video, limits),
  );
}

export { stopSound } from './service/at-quit.ts';
