// The cut and its music as xmeml 4, which Premiere imports and Resolve reads too.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import {
  framesWithoutGraphics,
  type NeutralTimeline,
  type TimelineClip,
  type TimelineMusic,
} from '../timeline/neutral-timeline.ts';
import { premiereUrl, xmlEscape } from '../timeline/notation.ts';
import { placement } from '../timeline/placement.ts';

/** +12 dB, the most that an editor takes. */
const LOUDEST = 3.98109;
const WHOLE_PERCENT = 100;

const SOUND_FACTS =
  '<samplecharacteristics><depth>16</depth><samplerate>48000</samplerate></samplecharacteristics>';

/** Moves a block of lines to the right. */
function indented(block: string, columns: number): string {
  return block.replace(/^(?=.)/gm, ' '.repeat(columns));
}

const rateOf = (fps: number) => `<rate><timebase>${Math.round(fps)}</timebase><ntsc>FALSE</ntsc></rate>`;

function pictureFacts(rate: string, width: number, height: number): string {
  return `<samplecharacteristics>
  ${rate}
  <width>${width}</width>
  <height>${height}</height>
  <anamorphic>FALSE</anamorphic>
  <pixelaspectratio>square</pixelaspectratio>
  <fielddominance>none</fielddominance>
</samplecharacteristics>`;
}

interface MediaFile {
  path: string;
  name: string;
  duration: number;
  picture: { width: number; height: number } | null;
  hasSound: boolean;
}

/** Each file is told in full where it is used first, and named by its id from then on. */
class Files {
  readonly #rate: string;
  readonly #ids = new Map<string, string>();

  constructor(rate: string) {
    this.#rate = rate;
  }

  use({ path, name, duration, picture, hasSound }: MediaFile): string {
    const known = this.#ids.get(path);
    if (known) return `<file id="${known}"/>`;
    const id = `file-${this.#ids.size + 1}`;
    this.#ids.set(path, id);
    const media: string[] = [];
    if (picture)
      media.push(`    <video>
${indented(pictureFacts(this.#rate, picture.width, picture.height), 6)}
    </video>`);
    if (hasSound)
      media.push(`    <audio>
      ${SOUND_FACTS}
      <channelcount>2</channelcount>
    </audio>`);
    return `<file id="${id}">
  <name>${xmlEscape(name)}</name>
  <pathurl>${xmlEscape(premiereUrl(path))}</pathurl>
  ${this.#rate}
  <duration>${duration}</duration>
  <media>
${media.join('\n')}
  </media>
</file>`;
  }
}

interface Effect {
  name: string;
  id: string;
  category: string;
  mediaType: 'video' | 'audio';
  parameter: string;
}

function filterOf({ name, id, category, mediaType, parameter }: Effect): string {
  return `<filter>
  <effect>
    <name>${name}</name>
    <effectid>${id}</effectid>
    <effectcategory>${category}</effectcategory>
    <effecttype>${category}</effecttype>
    <mediatype>${mediaType}</mediatype>
${indented(parameter, 4)}
  </effect>
</filter>`;
}

function motionFilter(scale: number): string[] {
  const percent = roundTo(scale * WHOLE_PERCENT, 3);
  if (Math.abs(percent - WHOLE_PERCENT) <= 0.001) return [];
  const parameter = `<parameter authoringApp="PremierePro">
  <parameterid>scale</parameterid>
  <name>Scale</name>
  <valuemin>0</valuemin>
  <valuemax>1000</valuemax>
  <value>${percent}</value>
</parameter>`;
  const effect = { name: 'Basic Motion', id: 'basic', category: 'motion', mediaType: 'video' } as const;
  return [filterOf({ ...effect, parameter })];
}

function levelFilter(gainDb: number): string[] {
  if (!Number.isFinite(gainDb)) return [];
  const parameter = `<parameter>
  <parameterid>level</parameterid>
  <name>Level</name>
  <valuemin>0</valuemin>
  <valuemax>${LOUDEST}</valuemax>
  <value>${roundTo(10 ** (gainDb / 20), 5)}</value>
</parameter>`;
  const id = 'audiolevels';
  return [filterOf({ name: 'Audio Levels', id, category: id, mediaType: 'audio', parameter })];
}

function linksOf(number: number): string[] {
  return (['video', 'audio'] as const).map(
    (type) => `<link>
  <linkclipref>clipitem-${type[0]}${number}</linkclipref>
  <mediatype>${type}</mediatype>
  <trackindex>1</trackindex>
  <clipindex>${number}</clipindex>
</link>`,
  );
}

const SOUND_TRACK = `<sourcetrack>
  <mediatype>audio</mediatype>
  <trackindex>1</trackindex>
</sourcetrack>`;

interface ItemTimes {
  name: string;
  duration: number;
  recIn: number;
  srcIn: number;
  frames: number;
}

function clipItem(id: string, rate: string, times: ItemTimes, parts: readonly string[]): string {
  const { name, duration, recIn, srcIn, frames } = times;
  return `          <clipitem id="${id}">
            <name>${xmlEscape(name)}</name>
            <enabled>TRUE</enabled>
            <duration>${duration}</duration>
            ${rate}
            <start>${recIn}</start>
            <end>${recIn + frames}</end>
            <in>${srcIn}</in>
            <out>${srcIn + frames}</out>
${indented(parts.join('\n'), 12)}
          </clipitem>`;
}

function musicItem(music: TimelineMusic, rate: string, files: Files): string {
  const { path, name, recIn, frames, fileFrames, gainDb } = music;
  const duration = fileFrames ?? frames;
  const file = files.use({ path, name, duration, picture: null, hasSound: true });
  const parts = [file, SOUND_TRACK, ...levelFilter(gainDb)];
  return clipItem('clipitem-music', rate, { name, duration, recIn, srcIn: 0, frames }, parts);
}

const trackOf = (items: readonly string[]) => ['        <track>', ...items, '        </track>'].join('\n');

export function xmeml(timeline: NeutralTimeline): string {
  const { name, fps, width, height, clips, music, reframe } = timeline;
  const rate = rateOf(fps);
  const files = new Files(rate);
  const fileOf = (clip: TimelineClip) =>
    files.use({ ...clip, duration: clip.srcFrames, picture: clip, hasSound: clip.hasAudio });
  const pictures: string[] = [];
  const sounds: string[] = [];
  for (const [at, clip] of clips.entries()) {
    const number = at + 1;
    const times = { ...clip, duration: clip.srcFrames };
    const links = clip.hasAudio ? linksOf(number) : [];
    const { scale } = placement(clip, width, height, reframe);
    const parts = [fileOf(clip), ...motionFilter(scale), ...links];
    pictures.push(clipItem(`clipitem-v${number}`, rate, times, parts));
    if (clip.hasAudio)
      sounds.push(clipItem(`clipitem-a${number}`, rate, times, [fileOf(clip), SOUND_TRACK, ...links]));
  }
  const soundTracks = [trackOf(sounds)];
  if (music) soundTracks.push(trackOf([musicItem(music, rate, files)]));

  return `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE xmeml>
<xmeml version="4">
  <sequence id="sequence-1">
    <name>${xmlEscape(name)}</name>
    <duration>${framesWithoutGraphics(timeline)}</duration>
    ${rate}
    <timecode>
      ${rate}
      <string>00:00:00:00</string>
      <frame>0</frame>
      <displayformat>NDF</displayformat>
    </timecode>
    <media>
      <video>
        <format>
${indented(pictureFacts(rate, width, height), 10)}
        </format>
${trackOf(pictures)}
      </video>
      <audio>
        <numOutputChannels>2</numOutputChannels>
        <format>
          ${SOUND_FACTS}
        </format>
${soundTracks.join('\n')}
      </audio>
    </media>
  </sequence>
</xmeml>
`;
}
