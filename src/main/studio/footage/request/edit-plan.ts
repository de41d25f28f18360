// What a request asks for, as a record. Every field is a change of its own.
import { isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { CaptionStyle } from '../../../../shared/video/captions/preferences.ts';
import type { EdlOverlay, QuarterTurn } from '../../../../shared/video/footage/edl.ts';
import type { NamedFormat } from '../../../../shared/video/formats.ts';

export interface Stretch {
  fromMs: number;
  toMs: number;
}

/** A stretch by its times, or by the words that are said there. */
export type Place = Stretch | { said: string };

/** When a graphic comes, and until when it stays if that is not as long as usual. */
export type GraphicTime = Pick<EdlOverlay, 'atMs' | 'untilMs'>;

export interface EditPlan {
  captions?: { on: boolean; style?: CaptionStyle; position?: 'top' | 'center' };
  silences?: true;
  fillers?: true;
  /** Which cuts to put back. */
  undo?: 'silences' | 'fillers' | 'all';
  /** Phrases to cut, as they were quoted. */
  words?: readonly string[];
  /** Each of them wherever it is said, and not only once. */
  every?: true;
  keep?: readonly Place[];
  cut?: readonly Stretch[];
  /** What loses its sound, while its picture stays; a phrase wherever it is said. Empty to hear all of it again. */
  mute?: readonly Place[];
  /** What becomes louder or quieter than the rest. */
  level?: { places: readonly Place[]; gainDb: number };
  /** Clockwise. "upright" leaves it to what is seen in the picture. */
  turn?: QuarterTurn | 'upright';
  /** A tool may ask for any format, a request only for a named one. */
  format?: NamedFormat | (string & {});
  fit?: true;
  /** The centre of the crop across the picture. */
  focus?: number;
  shorts?: { count: number; seconds: number };
  chapters?: true;
  lowerThird?: true;
  /** Where the name is to stand. */
  namePlace?: string;
  /** When the name is to stand. */
  nameTime?: GraphicTime;
  stats?: true;
  graphics?: true;
  progress?: true;
  /** The line on the end card; empty for the usual one. */
  endCard?: string;
  /** The path of the logo on it. */
  endLogo?: string;
  /** Where it stands over the last seconds of the picture. Without one it is a page after them. */
  endPlace?: string;
  /** The path of a sound file, or null to take the music out. */
  music?: string | null;
  /** Music is to be chosen. */
  musicMissing?: true;
  volumeDb?: number;
  /** Makes the music that is there louder or quieter. */
  musicStepDb?: number;
  /** How long the video may be. */
  maxSeconds?: number;
  /** How large the file may be. */
  maxMb?: number;
  describe?: true;
}

export function isEmptyPlan(plan: EditPlan): boolean {
  return Object.keys(plan).length === 0;
}

/** What a call of `footage.edit` lists beside its request, or in place of one: [{ "cut": { "words": "as I said" } }]. */
export function changesIn({ edits }: UnknownRecord): UnknownRecord[] {
  return [edits].flat().filter(isRecord);
}
