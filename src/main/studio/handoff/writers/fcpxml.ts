// The cut and its music as FCPXML 1.9.
import { greatestDivisor } from '../../../../shared/basics/numbers.ts';
import {
  framesWithoutGraphics,
  type NeutralTimeline,
  type TimelineClip,
  type TimelineMusic,
} from '../timeline/neutral-timeline.ts';
import { fileUrl, xmlEscape } from '../timeline/notation.ts';
import { placement } from '../timeline/placement.ts';

/** Their frames last 1001 parts of a thousand times the nominal rate. */
const NTSC_RATES = [23.976, 29.97, 47.952, 59.94, 119.88] as const;
const RATE_TOLERANCE = 0.01;

const SOUND = 'hasAudio="1" audioSources="1" audioChannels="2" audioRate="48000"';

/** A time is a fraction of seconds in its lowest terms. */
function seconds(frames: number, fps: number): string {
  if (frames === 0) return '0s';
  const divisor = greatestDivisor(frames, fps);
  return fps === divisor ? `${frames / divisor}s` : `${frames / divisor}/${fps / divisor}s`;
}

function frameDuration(rate: number): string {
  const ntsc = NTSC_RATES.find((known) => Math.abs(known - rate) <= RATE_TOLERANCE);
  if (ntsc) return `1001/${Math.round(ntsc) * 1000}s`;
  return `1/${Math.round(rate) || 30}s`;
}

class Resources {
  readonly formats: string[] = [];
  readonly assets: string[] = [];
  readonly #fps: number;
  readonly #formatIds = new Map<string, string>();
  readonly #assetIds = new Map<string, string>();
  #lastId = 1;

  constructor({ width, height, fps }: NeutralTimeline) {
    this.#fps = fps;
    this.#addFormat('r1', width, height, fps, seconds(1, fps));
  }

  assetOf({ path, name, srcFrames, hasAudio, width, height, srcFps }: TimelineClip): string {
    const known = this.#assetIds.get(path);
    if (known) return known;
    const format =
      this.#formatIds.get(`${width}x${height}@${srcFps}`) ??
      this.#addFormat(this.#nextId(), width, height, srcFps, frameDuration(srcFps));
    const picture = `hasVideo="1" format="${format}"${hasAudio ? ` ${SOUND}` : ''}`;
    return this.#addAsset(path, name, srcFrames, picture);
  }

  musicAsset({ path, name, fileFrames, frames }: TimelineMusic): string {
    return this.#addAsset(path, name, fileFrames ?? frames, SOUND);
  }

  #nextId(): string {
    return `r${++this.#lastId}`;
  }

  #addFormat(id: string, width: number, height: number, rate: number, duration: string): string {
    this.#formatIds.set(`${width}x${height}@${rate}`, id);
    this.formats.push(
      `    <format id="${id}" frameDuration="${duration}" width="${width}" height="${height}" colorSpace="1-1-1 (Rec. 709)"/>`,
    );
    return id;
  }

  #addAsset(path: string, name: string, frames: number, more: string): string {
    const id = this.#nextId();
    this.#assetIds.set(path, id);
    const duration = seconds(frames, this.#fps);
    this.assets.push(
      `    <asset id="${id}" name="${xmlEscape(name)}" start="0s" duration="${duration}" ${more}>
      <media-rep kind="original-media" src="${xmlEscape(fileUrl(path))}"/>
    </asset>`,
    );
    return id;
  }
}

/** Joined to the first piece, which the timeline begins with. */
function connectedMusic(music: TimelineMusic, ref: string, first: TimelineClip, fps: number): string {
  const times = `offset="${seconds(first.srcIn + music.recIn, fps)}" name="${xmlEscape(music.name)}" start="0s" duration="${seconds(music.frames, fps)}"`;
  const open = `              <asset-clip ref="${ref}" lane="-1" ${times} audioRole="music">`;
  if (!Number.isFinite(music.gainDb)) return `${open}</asset-clip>`;
  return `${open}
                <adjust-volume amount="${music.gainDb}dB"/>
              </asset-clip>`;
}

export function fcpxml(timeline: NeutralTimeline): string {
  const { name, fps, width, height, clips, music, reframe } = timeline;
  const resources = new Resources(timeline);
  const refs = clips.map((clip) => resources.assetOf(clip));
  const musicRef = music && resources.musicAsset(music);

  const pieces = clips.map((clip, at) => {
    const { mode, extraScale } = placement(clip, width, height, reframe);
    const children = [`              <adjust-conform type="${mode}"/>`];
    if (extraScale !== 1)
      children.push(`              <adjust-transform scale="${extraScale} ${extraScale}"/>`);
    if (at === 0 && music && musicRef) children.push(connectedMusic(music, musicRef, clip, fps));
    const times = `start="${seconds(clip.srcIn, fps)}" duration="${seconds(clip.frames, fps)}"`;
    return `            <asset-clip ref="${refs[at]}" offset="${seconds(clip.recIn, fps)}" name="${xmlEscape(clip.name)}" ${times} tcFormat="NDF">
${children.join('\n')}
            </asset-clip>`;
  });

  return `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE fcpxml>
<fcpxml version="1.9">
  <resources>
${[...resources.formats, ...resources.assets].join('\n')}
  </resources>
  <library>
    <event name="Dorvane">
      <project name="${xmlEscape(name)}">
        <sequence format="r1" duration="${seconds(framesWithoutGraphics(timeline), fps)}" tcStart="0s" tcFormat="NDF" audioLayout="stereo" audioRate="48k">
          <spine>
${pieces.join('\n')}
          </spine>
        </sequence>
      </project>
    </event>
  </library>
</fcpxml>
`;
}
