// Mixes a video's soundtrack on a timeline of exactly its length: voices, the sound of recordings, effects, and music
// that goes down while somebody speaks.
import { type Fades, lightAt } from '../../../shared/video/footage/fades.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type {
  LeastLoudness,
  PartLevel,
  SentFile,
  SoundSegment,
  SoundtrackRequest,
  SoundtrackStats,
  SoundTrackOptions,
} from '../../../shared/video-render/port-messages.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import type { RemoteRanges } from '../encode/remote-ranges.ts';
import type { SentFiles } from '../encode/sent-files.ts';
import {
  applyPoints,
  duckingPoints,
  fromDecibels,
  type GainPoint,
  joinRegions,
  type Region,
} from './ducking.ts';
import { liftQuietParts } from './even-music.ts';
import { type HeardPowers, liftPoints, liftsOf } from './even-speech.ts';
import { effectGain, mergeEvents, pansOf } from './effects.ts';
import { peakOf, SOUND_RATE } from './filters.ts';
import { limitPeaks } from './limiter.ts';
import { heardPowers, HOP_SECONDS, lostOnOneSpeaker, loudnessOf, noiseOf } from './loudness.ts';
import { RecordingSound } from './recording.ts';
import { synthesise } from './synthesis.ts';

export const SOUND_CHANNELS = 2;

const CLIP_FADE_MS = 12;
const EFFECTS_DUCK_DB = 4;
const BACKGROUND_DUCK_DB = 6;
const MUSIC_DB = -20;
const MUSIC_DUCK_DB = 8;
/** Music stays down between two sentences. Coming up in each pause, or in the longer ones, it would pump. */
const MUSIC_REST_SECONDS = 5;
/** How far the music lies under what is said, at its usual level. Another one is as much louder or quieter. */
const UNDER_SPEECH_DB = 16;
/** It is heard over the noise of a recording, unless it would come nearer than this to what is said. */
const [OVER_NOISE_DB, NEAREST_DB] = [3, 12];
/** Music that is quieter is hardly music. */
const QUIETEST_MUSIC_LUFS = -50;
/** Of music that loses more on one speaker, both sides play the left one. */
const MOST_LOST_DB = 6;
/** Music that is as loud as in other videos while nobody speaks has further to go. */
const FILM_DUCK_DB = 16;
const MAIN_PEAK = fromDecibels(-12);
/** Music that was given a level keeps it, unless it is louder than this. */
const OWN_PEAK = fromDecibels(-6);
/** While nobody speaks, the music of a film is as loud as other videos are, in decibels on average. */
const ALONE_DB = -16;
/** The level that stands for it. Another one is as much louder or quieter. */
const ALONE_LEVEL_DB = -8;
/** Of each line that a voice-over speaks: those of equal peaks differ by up to 4 dB. */
const LINE_LUFS = -16;
const CEILING = fromDecibels(-1);
/** Sites turn down what is louder, so a limiter gives back no more than this. */
const LOUDEST_LUFS = -14;
const SILENCE = 0.000001;
const SILENT_LUFS = -69;

const FADE_IN_SECONDS = 1;
const FADE_OUT_SECONDS = 1.2;
/** Music that ends so shortly before the video fades with its own end, and does not begin anew for that. */
const MAY_LACK_SECONDS = 2;
/** A riser leads up to its moment. */
const RISER_TAIL_SECONDS = 0.05;

/** How loud a recording was to be made, and by how much it was lifted for that. */
interface Lift {
  lufs: number;
  byDb: number;
}

interface MixedSound {
  buffer: AudioBuffer;
  stats: Omit<SoundtrackStats, 'mixMs'>;
}

export interface MixOptions {
  fps: number;
  totalFrames: number;
  files: SentFiles;
  ranges: RemoteRanges;
}

function scale(buffer: AudioBuffer, factor: number): void {
  for (let channel = 0; channel < buffer.numberOfChannels; channel++) {
    const samples = buffer.getChannelData(channel);
    for (let at = 0; at < samples.length; at++) samples[at] = (samples[at] ?? 0) * factor;
  }
}

function channelsOf(buffer: AudioBuffer): Float32Array[] {
  return Array.from({ length: buffer.numberOfChannels }, (_, channel) => buffer.getChannelData(channel));
}

const peakIn = (buffer: AudioBuffer) => peakOf(...channelsOf(buffer));

/** `mayRaise` false keeps a sound as quiet as it was asked to be. */
function bringToPeak(buffer: AudioBuffer, target: number, mayRaise = true): void {
  const peak = peakIn(buffer);
  if (peak > SILENCE && (mayRaise || peak > target)) scale(buffer, target / peak);
}

/** The mean level where there is sound, and nobody speaks. Undefined where somebody always does. */
function meanBeside(speech: readonly Region[], buffer: AudioBuffer): number | undefined {
  const spoken = joinRegions(speech);
  const ends = [...spoken.map(([start]) => start), buffer.duration];
  const silent = ends.map((end, at): Region => [spoken[at - 1]?.[1] ?? 0, end]);
  let [power, count] = [0, 0];
  for (const samples of channelsOf(buffer))
    for (const [start, end] of silent)
      for (const sample of samples.subarray(Math.round(start * SOUND_RATE), Math.round(end * SOUND_RATE))) {
        if (Math.abs(sample) < SILENCE) continue;
        power += sample * sample;
        count++;
      }
  return count > 0 ? Math.sqrt(power / count) : undefined;
}

/** Turned down where it is too loud, and as loud on the whole as it was or, after a lift, as it is to be. */
function limitAndKeepLoud(buffer: AudioBuffer, { lufs, byDb }: Lift = { lufs: 0, byDb: 0 }): void {
  const channels = channelsOf(buffer);
  const loudness = loudnessOf(heardPowers(channels));
  // Other sounds may be louder than the voices, which become no quieter than they were.
  const aim = Math.max(loudness - byDb, Math.min(lufs, loudness));
  scale(buffer, fromDecibels(aim - loudness));
  limitPeaks(channels, CEILING);
  const lost = Math.min(LOUDEST_LUFS, aim) - loudnessOf(heardPowers(channels));
  if (lost <= 0) return;
  scale(buffer, fromDecibels(lost));
  limitPeaks(channels, CEILING);
}

function fadeEnds(buffer: AudioBuffer, fades: Fades): void {
  const totalMs = 1000 * buffer.duration;
  for (const samples of channelsOf(buffer))
    for (const [at, sample] of samples.entries())
      samples[at] = sample * lightAt(fades, (1000 * at) / SOUND_RATE, totalMs);
}

const isWithin = (regions: readonly Region[], at: number) =>
  regions.some(([start, end]) => start <= at && at < end);

function add(into: AudioBuffer, source: AudioBuffer): void {
  for (let channel = 0; channel < into.numberOfChannels; channel++) {
    const sum = into.getChannelData(channel);
    const added = source.getChannelData(Math.min(channel, source.numberOfChannels - 1));
    for (let at = 0; at < sum.length; at++) sum[at] = (sum[at] ?? 0) + (added[at] ?? 0);
  }
}

class Mix {
  placed = 0;
  merged = 0;
  unheard = 0;
  readonly silentClips: string[] = [];
  voiceSec = 0;
  readonly #request: SoundtrackRequest;
  readonly #options: MixOptions;
  readonly #length: number;
  readonly #seconds: number;
  readonly #voice: OfflineAudioContext;
  readonly #dialogue: OfflineAudioContext;
  readonly #main: OfflineAudioContext;
  readonly #speech: Region[] = [];
  #filmDuckDb = FILM_DUCK_DB;
  /** Where the user's own clips are heard as they are. */
  readonly #plain: Region[] = [];
  /** Sounds of the recordings behind the picture, which wait until all speech is known. */
  readonly #background: { cut: AudioBuffer; segment: SoundSegment }[] = [];
  /** All that is said, and how loud it and the noise beside it are. */
  #spoken: { buffer: AudioBuffer; lufs: number; noise: number } | undefined;
  #musicUnderDb: number | undefined;
  #evenedDb = 0;
  /** The level that was given to the music. */
  #musicDb: number | undefined;
  /** Undefined for recordings that were loud enough. */
  #lift: Lift | undefined;
  #hasVoice = false;
  #hasDialogue = false;

  constructor(request: SoundtrackRequest, options: MixOptions) {
    this.#request = request;
    this.#options = options;
    this.#seconds = options.totalFrames / options.fps;
    this.#length = Math.max(1, Math.round(this.#seconds * SOUND_RATE));
    const newRender = () => new OfflineAudioContext(SOUND_CHANNELS, this.#length, SOUND_RATE);
    [this.#voice, this.#dialogue, this.#main] = [newRender(), newRender(), newRender()];
  }

  async run(): Promise<MixedSound> {
    await this.#placeVoice();
    await this.#placeRecordings();
    this.#speech.push(...(this.#request.speech ?? []));
    await this.#renderSpoken();
    const effects = this.#duckedBus(EFFECTS_DUCK_DB);
    if (this.#request.sfx) this.#placeEffects(effects);
    const hasOwnLevel = await this.#placeTracks();
    this.#placeBackground();
    return this.#sum(hasOwnLevel);
  }

  /** Nothing is heard but music, effects and the user's own clips, or nobody speaks. */
  get #isFilm(): boolean {
    return !this.#hasVoice && (!this.#hasDialogue || this.#plain.length > 0 || this.#speech.length === 0);
  }

  get #isLouder(): boolean {
    const { segments, sources } = this.#request;
    const gains = [...segments, ...sources.flatMap(({ parts = [] }) => parts)];
    return this.#lift !== undefined || gains.some(({ gain = 1 }) => gain > 1);
  }

  async #renderSpoken(): Promise<void> {
    const voice = this.#hasVoice ? await this.#voice.startRendering() : undefined;
    if (voice) limitAndKeepLoud(voice);
    const dialogue = this.#hasDialogue ? await this.#dialogue.startRendering() : undefined;
    // Scaled down to the ceiling as a whole, a recording that was to be louder would be no louder.
    if (dialogue && this.#isLouder) limitAndKeepLoud(dialogue, this.#lift);
    if (voice && dialogue) add(voice, dialogue);
    const buffer = voice ?? dialogue;
    if (!buffer) return;
    const powers = heardPowers(channelsOf(buffer));
    const said = powers.filter((_, hop) => isWithin(this.#speech, hop * HOP_SECONDS));
    this.#spoken = { buffer, lufs: loudnessOf(said), noise: noiseOf(powers) };
  }

  async #sum(hasOwnLevel: boolean): Promise<MixedSound> {
    const buffer = await this.#main.startRendering();
    if (this.#isFilm && this.#musicDb !== undefined) {
      const wanted = fromDecibels(ALONE_DB + this.#musicDb - ALONE_LEVEL_DB);
      const under = () => meanBeside([], buffer) ?? 1;
      scale(buffer, wanted / (meanBeside(this.#talks(), buffer) ?? fromDecibels(this.#filmDuckDb) * under()));
      limitPeaks(channelsOf(buffer), CEILING);
    } else bringToPeak(buffer, hasOwnLevel ? OWN_PEAK : MAIN_PEAK, !hasOwnLevel);
    if (this.#spoken) {
      add(buffer, this.#spoken.buffer);
      // Turned down as a whole for one peak, what is said would be quieter than it was made.
      limitPeaks(channelsOf(buffer), CEILING);
    }
    if (this.#request.fades) fadeEnds(buffer, this.#request.fades);
    const { placed, merged, unheard, silentClips, voiceSec } = this;
    const [peakDbfs, lufs] = [20 * Math.log10(peakIn(buffer)), loudnessOf(heardPowers(channelsOf(buffer)))];
    const under = this.#musicUnderDb === undefined ? {} : { musicUnderDb: this.#musicUnderDb };
    const evenedDb = this.#evenedDb;
    const stats = { placed, merged, unheard, silentClips, voiceSec, peakDbfs, lufs, evenedDb, ...under };
    return { buffer, stats };
  }

  /** Undefined for what cannot be decoded, which the rest does without. */
  async #decode(file: SentFile): Promise<AudioBuffer | undefined> {
    try {
      return await this.#main.decodeAudioData(await this.#options.files.take(file).arrayBuffer());
    } catch (error) {
      console.warn(`a sound was left out: ${errorMessage(error)}`);
      return undefined;
    }
  }

  #talks(): Region[] {
    return joinRegions(this.#speech, MUSIC_REST_SECONDS);
  }

  /** A bus of the main render that goes down under speech. */
  #duckedBus(decibels: number, speech: readonly Region[] = this.#speech): GainNode {
    const bus = this.#main.createGain();
    applyPoints(bus.gain, duckingPoints(speech, 1, fromDecibels(-decibels)));
    bus.connect(this.#main.destination);
    return bus;
  }

  async #placeVoice(): Promise<void> {
    for (const { at, bytes } of this.#request.voice) {
      const clip = await this.#decode(bytes);
      if (!clip) continue;
      const lufs = loudnessOf(heardPowers(channelsOf(clip)));
      const level = this.#voice.createGain();
      level.gain.value = lufs > SILENT_LUFS ? fromDecibels(LINE_LUFS - lufs) : 1;
      level.connect(this.#voice.destination);
      play(this.#voice, clip, level).start(Math.max(0, at));
      this.#speech.push([at, at + clip.duration]);
      this.voiceSec += clip.duration;
      this.#hasVoice = true;
    }
  }

  async #placeRecordings(): Promise<void> {
    const { sources, segments, speech } = this.#request;
    for (const { key, name, size, maySkip, least, parts = [] } of sources) {
      const heard = segments.filter((segment) => segment.key === key);
      if (heard.length === 0) continue;
      try {
        const sound = await this.#openRecording(key, size);
        // Their own levels come last, so that no evening out undoes them.
        const levels = this.#dialogue.createGain();
        applyPoints(levels.gain, partPoints(parts));
        levels.connect(this.#dialogue.destination);
        const bus = this.#dialogue.createGain();
        bus.connect(levels);
        const powers: HeardPowers[] = [];
        for (const segment of sound ? heard : []) {
          const cut = await this.#cutRecording(sound, segment, bus, !speech);
          if (cut && least) powers.push({ at: segment.at, powers: this.#powersOf(cut, segment) });
        }
        if (least) this.#liftTo(least, powers, bus.gain);
        sound?.close();
      } catch (error) {
        if (maySkip) {
          this.silentClips.push(name);
          console.warn(`the sound of ${name} was left out: ${errorMessage(error)}`);
          continue;
        }
        throw new Error(`the sound of ${name} could not be read: ${errorMessage(error)}`, { cause: error });
      }
    }
  }

  #openRecording(key: string, size: number): Promise<RecordingSound | null> {
    const { ranges } = this.#options;
    return RecordingSound.open(
      ({ CustomSource }) =>
        new CustomSource({
          getSize: () => size,
          read: (start, end) => ranges.read(key, start, end),
          prefetchProfile: 'fileSystem',
        }),
    );
  }

  #powersOf(cut: AudioBuffer, { gain = 1 }: SoundSegment): number[] {
    return heardPowers(channelsOf(cut), cut.sampleRate).map((power) => power * gain ** 2);
  }

  /** As loud as what is said is to be, or all of it where nobody speaks. */
  #liftTo(
    { lufs, mostDb, mostDownDb = 0, sentences = [] }: LeastLoudness,
    heard: readonly HeardPowers[],
    gain: AudioParam,
  ) {
    const lifts = liftsOf(sentences, heard);
    const counted = lifts.length > 0 ? lifts : heard;
    const own = loudnessOf(counted.flatMap(({ powers }) => powers));
    const byDb = own <= SILENT_LUFS ? 0 : clamp(lufs - own, -mostDownDb, mostDb);
    if (byDb > 0) this.#lift = { lufs, byDb };
    applyPoints(gain, liftPoints(lifts, fromDecibels(byDb)));
    this.#evenedDb = Math.max(this.#evenedDb, ...lifts.map((sentence) => sentence.byDb));
  }

  /** Gives what was cut for the dialogue. */
  async #cutRecording(
    sound: RecordingSound | null,
    segment: SoundSegment,
    bus: GainNode,
    isSpeech: boolean,
  ): Promise<AudioBuffer | undefined> {
    const from = Math.max(0, segment.from);
    const to = Math.min(sound?.duration ?? 0, segment.to);
    const length = to - from;
    const cut = length > 0.001 ? await sound?.cut(from, to) : undefined;
    if (!cut) return undefined;
    if (segment.dialog === false) {
      this.#background.push({ cut, segment });
      return undefined;
    }
    placeClip(this.#dialogue, bus, cut, segment);
    if (isSpeech) this.#speech.push([segment.at, segment.at + length]);
    if (segment.plain) this.#plain.push([segment.at, segment.at + length]);
    this.voiceSec += length;
    this.#hasDialogue = true;
    return cut;
  }

  #placeEffects(bus: GainNode): void {
    const { fps } = this.#options;
    const events = this.#request.events.filter(
      ({ f }) => !this.#plain.some(([start, end]) => start <= f / fps && f / fps < end),
    );
    const effects = mergeEvents(events, fps);
    this.merged = events.length - effects.length;
    const pans = pansOf(effects);
    effects.forEach((effect, index) => {
      const at = effect.f / fps;
      if (at >= this.#seconds) return;
      const durSec = effect.dur === undefined ? undefined : effect.dur / fps;
      const samples = synthesise(effect.type, { durSec, step: effect.step, seed: 1 + (effect.f % 997) });
      const buffer = this.#main.createBuffer(1, samples.length, SOUND_RATE);
      buffer.copyToChannel(Float32Array.from(samples), 0);

      const gain = this.#main.createGain();
      gain.gain.value = effectGain(effect);
      const panner = this.#main.createStereoPanner();
      panner.pan.value = pans[index] ?? 0;
      gain.connect(panner).connect(bus);
      const start = effect.type === 'riser' ? Math.max(0, at + RISER_TAIL_SECONDS - buffer.duration) : at;
      play(this.#main, buffer, gain).start(start);
      this.placed++;
    });
  }

  /** Whether some track was given a level of its own. */
  async #placeTracks(): Promise<boolean> {
    let hasOwnLevel = false;
    for (const track of this.#request.tracks) {
      const sound = await this.#decode(track.bytes);
      if (!sound) this.unheard++;
      const start = Math.min(this.#seconds, Math.max(0, track.at ?? 0));
      if (!sound || start >= Math.min(this.#seconds, track.until ?? Infinity)) continue;
      hasOwnLevel ||= track.gainDb !== undefined;
      this.#placeMusic(sound, start, track);
    }
    return hasOwnLevel;
  }

  /** Under speech, a level is reckoned from what is said, however loud the file is. Without one, all are brought in line. */
  #musicGain(music: AudioBuffer, gainDb: number | undefined, duckDb: number): number {
    const own = loudnessOf(heardPowers(channelsOf(music)));
    if (gainDb === undefined || this.#isFilm || !this.#spoken || own < QUIETEST_MUSIC_LUFS)
      return fromDecibels(gainDb ?? MUSIC_DB);
    const { lufs, noise } = this.#spoken;
    const usual = Math.max(lufs - UNDER_SPEECH_DB, Math.min(noise + OVER_NOISE_DB, lufs - NEAREST_DB));
    const bed = usual + gainDb - MUSIC_DB;
    this.#musicUnderDb = lufs - bed;
    return fromDecibels(bed + duckDb - own);
  }

  #placeMusic(music: AudioBuffer, start: number, track: SoundTrackOptions): void {
    const seconds = Math.min(this.#seconds, track.until ?? Infinity);
    const [left, right] = channelsOf(music);
    if (left && right && lostOnOneSpeaker([left, right]) > MOST_LOST_DB) right.set(left);
    if (!this.#isFilm) liftQuietParts(channelsOf(music));
    const { gainDb = ALONE_LEVEL_DB } = track;
    // Music that is to be quieter is so where nobody speaks. Under a voice it could hardly be heard.
    this.#filmDuckDb = clamp(FILM_DUCK_DB + gainDb - ALONE_LEVEL_DB, 0, FILM_DUCK_DB);
    const duckDb = track.duck === false ? 0 : this.#isFilm ? this.#filmDuckDb : MUSIC_DUCK_DB;
    const level = this.#musicGain(music, track.gainDb, duckDb);
    this.#musicDb = track.gainDb;
    const fullAt = start + Math.min(FADE_IN_SECONDS, (seconds - start) / 4);
    const { offsetSec = 0 } = track;
    const offset = offsetSec > 0 && offsetSec < music.duration - 0.05 ? offsetSec : 0;
    const ownEnd = start + music.duration - offset;
    const isNearlyWhole = ownEnd >= seconds - MAY_LACK_SECONDS && ownEnd > fullAt;
    const end = isNearlyWhole ? Math.min(seconds, ownEnd) : seconds;
    const fadeFrom = Math.max(fullAt, end - FADE_OUT_SECONDS);

    // In a gain of its own, so that speech during a fade does not undo the fade.
    const fades = this.#main.createGain();
    applyPoints(fades.gain, [
      { at: start, gain: 0, isRamp: false },
      { at: fullAt, gain: level, isRamp: true },
      { at: fadeFrom, gain: level, isRamp: false },
      { at: end, gain: 0, isRamp: true },
    ]);
    fades.connect(this.#duckedBus(duckDb, this.#talks()));

    const player = play(this.#main, music, fades);
    player.loop = ownEnd < end;
    player.start(start, offset);
    if (end < this.#seconds) player.stop(end + 0.01);
  }

  #placeBackground(): void {
    if (this.#background.length === 0) return;
    const bus = this.#duckedBus(BACKGROUND_DUCK_DB);
    for (const { cut, segment } of this.#background) placeClip(this.#main, bus, cut, segment);
  }
}

/** A step would be heard. */
const PART_RAMP_SECONDS = 0.12;

/** The parts are in order, and apart. */
function partPoints(parts: readonly PartLevel[]): GainPoint[] {
  const points = parts.flatMap(({ start, end, gain }): GainPoint[] => {
    const ramp = Math.min(PART_RAMP_SECONDS, (end - start) / 2);
    return [
      { at: start, gain: 1, isRamp: false },
      { at: start + ramp, gain, isRamp: true },
      { at: end - ramp, gain, isRamp: false },
      { at: end, gain: 1, isRamp: true },
    ];
  });
  return [{ at: 0, gain: 1, isRamp: false }, ...points];
}

function play(render: BaseAudioContext, buffer: AudioBuffer, to: AudioNode): AudioBufferSourceNode {
  const player = render.createBufferSource();
  player.buffer = buffer;
  player.connect(to);
  return player;
}

/** A cut comes in and goes out softly, so that it does not click. */
function placeClip(
  render: BaseAudioContext,
  to: AudioNode,
  cut: AudioBuffer,
  { at, gain: level = 1, fadeMs = CLIP_FADE_MS, fadeOutMs = fadeMs }: SoundSegment,
): void {
  const { duration } = cut;
  const secondsOf = (ms: number) => Math.min(ms / 1000, duration / 3);
  const [fadeIn, fadeOut] = [secondsOf(fadeMs), secondsOf(fadeOutMs)];
  const start = Math.max(0, at);
  const gain = render.createGain();
  applyPoints(gain.gain, [
    { at: start, gain: 0, isRamp: false },
    { at: start + fadeIn, gain: level, isRamp: true },
    { at: start + duration - fadeOut, gain: level, isRamp: false },
    { at: start + duration, gain: 0, isRamp: true },
  ]);
  gain.connect(to);
  play(render, cut, gain).start(start);
}

export function mixSoundtrack(request: SoundtrackRequest, options: MixOptions): Promise<MixedSound> {
  return new Mix(request, options).run();
}
