// How long a clip lasts, which shape it has and when it was taken, as its headers tell.
import type { MetadataTags } from 'mediabunny';
import { hourMinute, localDayKey } from '../../../../shared/basics/time.ts';
import { readMedia } from '../../../core/files/media-file.ts';

const WRITTEN_TIME = /([12]\d{3}-\d\d-\d\d)T(\d\d:\d\d):\d\d/;

export interface ClipFacts {
  /** Null where the clip does not say. */
  seconds: number | null;
  /** As it is shown: a phone held upright stores its pictures lying down, with a note to turn them. */
  size?: { width: number; height: number };
  /** Such as "2026-08-14 10:02". */
  taken?: string;
}

/** By the clock of the place where it was taken, if the camera wrote that down, else by this computer's. */
function takenAt({ raw = {}, creationTime }: MetadataTags): string | undefined {
  for (const tag of Object.values(raw)) {
    const text = tag instanceof Uint8Array ? Buffer.from(tag).toString('latin1') : tag;
    const [, day, time] = (typeof text === 'string' && WRITTEN_TIME.exec(text)) || [];
    if (day) return `${day} ${time}`;
  }
  return creationTime ? `${localDayKey(creationTime)} ${hourMinute(creationTime.getTime())}` : undefined;
}

/** Nothing is known of a clip that cannot be read. */
export async function clipFacts(path: string): Promise<ClipFacts> {
  const facts = await readMedia(path, async (clip): Promise<ClipFacts> => {
    const picture = await clip.getPrimaryVideoTrack();
    const size = picture && {
      width: await picture.getDisplayWidth(),
      height: await picture.getDisplayHeight(),
    };
    const taken = takenAt(await clip.getMetadataTags());
    const seconds = await clip.getDurationFromMetadata();
    return { seconds, ...(size && { size }), ...(taken && { taken }) };
  });
  return facts ?? { seconds: null };
}
