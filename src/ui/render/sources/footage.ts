// The user's own recordings, cut and captioned, as a source of frames.
import { asRecord, isRecord } from '../../../shared/basics/records.ts';
import { FootagePlayer } from '../footage/footage-player.ts';
import type { FootagePayload } from '../footage/overlay-storyboard.ts';
import type { FrameSource, Placement } from './registry.ts';

/** The main process made it, so only its presence is in question. */
export function isFootage(payload: unknown): payload is FootagePayload {
  const { resolved, sources } = asRecord(payload);
  return isRecord(resolved) && Array.isArray(sources);
}

export function footageSource(payload: unknown, { box, width, height }: Placement): FrameSource {
  let player: FootagePlayer | undefined;
  return {
    async load() {
      if (!isFootage(payload)) throw new Error('there is no footage to draw');
      player = new FootagePlayer(box, width, height);
      player.showCaptions = payload.burnCaptions !== false;
      player.preferSoftwareDecode = true;
      const { decoders, ...facts } = await player.load(payload);
      console.log(`footage opened: ${decoders.map(({ id, kind }) => `${id} by ${kind}`).join()}`);
      return facts;
    },
    async frame(frame) {
      if (!player) throw new Error('not loaded');
      await player.frame(frame);
    },
    destroy() {
      player?.destroy();
      player = undefined;
    },
  };
}
