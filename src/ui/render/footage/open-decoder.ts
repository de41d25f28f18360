// Opens a recording: by its own frames where they can be decoded, else by seeking a player.
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { FootageDecoder, Rotation } from './decoder.ts';
import { FrameDecoder } from './frame-decoder.ts';
import { openSeekDecoder } from './seek-decoder.ts';

export interface OpenOptions {
  fps?: number;
  preferSoftware?: boolean;
  /** How far its pictures are turned besides, in degrees clockwise. */
  turn?: Rotation;
}

const ROTATIONS = [0, 90, 180, 270] as const;

export async function openDecoder(
  address: string,
  { fps, preferSoftware = false, turn = 0 }: OpenOptions = {},
): Promise<FootageDecoder> {
  const exact = await FrameDecoder.open(address, preferSoftware).catch((error: unknown) =>
    console.warn(`[decoder] seeking instead: ${errorMessage(error)}`),
  );
  const decoder = exact ?? (await openSeekDecoder(address, fps));
  decoder.rotation = ROTATIONS[((decoder.rotation + turn) / 90) % ROTATIONS.length] ?? 0;
  return decoder;
}
