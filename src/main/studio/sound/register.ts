// What the program's start and quit need of the sound library: its tools, and music for edits.
import { registerTools } from '../../agent/tools/registry.ts';
import { hasBeat, pickMusicForEdl } from '../footage/slots.ts';
import { pickVideoMusic } from '../video-projects/slots.ts';
import { soundToolSpecs } from './tools.ts';

export function registerSound(): void {
  registerTools(soundToolSpecs);
  hasBeat.fill(async (path, signal) => (await import('./service/measure.ts')).keepsTime(path, signal));
  pickMusicForEdl.fill(async (edl, options) =>
    (await import('./music/choose.ts')).pickMusicForEdl(edl, options),
  );
  pickVideoMusic.fill(async (video, limits) =>
    (await import('./music/choose.ts')).pickVideoMusic(video, limits),
  );
}

export { stopSound } from './service/at-quit.ts';
