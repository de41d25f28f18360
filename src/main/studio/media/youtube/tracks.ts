// The caption tracks that a watch page offers, and which of them to read.
import { asList, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { baseLanguage, languageCode, type TranslationLanguage } from './languages.ts';

interface CaptionTrack {
  /** Passed on untouched. */
  baseUrl: string;
  languageCode: string;
  name: string;
  /** Made by YouTube's speech recognition. */
  auto: boolean;
  translatable: boolean;
  vssId: string;
}

export interface CaptionTrackList {
  tracks: CaptionTrack[];
  translations: TranslationLanguage[];
  defaultIndex?: number;
}

export interface TrackChoice {
  track: CaptionTrack;
  /** The language to translate into, or empty. */
  tlang: string;
  languageName: string;
  auto: boolean;
  translated: boolean;
  /** A sentence for the agent, or empty. */
  note: string;
}

function displayText(value: unknown): string {
  const { simpleText, runs } = asRecord(value);
  const joined = asList(runs)
    .map((run) => asString(asRecord(run).text))
    .join('');
  return asString(simpleText) || joined;
}

function trackOf(entry: UnknownRecord): CaptionTrack[] {
  const { baseUrl, languageCode: code, kind, isTranslatable } = entry;
  if (typeof baseUrl !== 'string' || typeof code !== 'string') return [];
  const vssId = asString(entry.vssId);
  return [
    {
      baseUrl,
      languageCode: code,
      name: displayText(entry.name) || code,
      auto: kind === 'asr' || vssId.startsWith('a.'),
      translatable: isTranslatable === true,
      vssId,
    },
  ];
}

/** Reads the player's own caption data, which may lie under `captions`. */
export function captionTracks(data: unknown): CaptionTrackList {
  const outer = asRecord(data);
  const list = asRecord(
    outer.playerCaptionsTracklistRenderer ?? asRecord(outer.captions).playerCaptionsTracklistRenderer,
  );
  const tracks = asList(list.captionTracks).map(asRecord).flatMap(trackOf);
  const translations = asList(list.translationLanguages)
    .map(asRecord)
    .flatMap(({ languageCode: code, languageName }) =>
      typeof code === 'string' ? [{ languageCode: code, name: displayText(languageName) || code }] : [],
    );
  const audioIndex = Number.isInteger(list.defaultAudioTrackIndex) ? Number(list.defaultAudioTrackIndex) : 0;
  const { defaultCaptionTrackIndex } = asRecord(asList(list.audioTracks)[audioIndex]);
  const defaultIndex = tracks.findIndex((_, index) => index === defaultCaptionTrackIndex);
  return { tracks, translations, ...(defaultIndex >= 0 && { defaultIndex }) };
}

/** Without "(auto-generated)" at its end. */
const plainName = ({ name }: CaptionTrack) => name.replace(/\s*\(auto-generated\)$/i, '');
/** One of several automatic tracks that were made for a dubbed voice. */
const isVariant = ({ baseUrl }: CaptionTrack) => baseUrl.includes('variant=');
const isIn = (language: string) => (track: CaptionTrack) => baseLanguage(track.languageCode) === language;

function nameOfLanguage({ tracks, translations }: CaptionTrackList, language: string): string {
  const own = tracks.filter(isIn(language));
  const track = own.find(({ auto }) => !auto) ?? own[0];
  if (track) return plainName(track);
  return translations.find((each) => baseLanguage(each.languageCode) === language)?.name ?? language;
}

const defaultTrack = ({ tracks, defaultIndex = -1 }: CaptionTrackList) => tracks[defaultIndex] ?? tracks[0];

/** The language that is spoken in the video; empty without tracks. */
function originalLanguage(list: CaptionTrackList): string {
  const automatic = list.tracks.filter(({ auto }) => auto);
  const track = automatic.find((each) => !isVariant(each)) ?? automatic[0] ?? defaultTrack(list);
  return track ? baseLanguage(track.languageCode) : '';
}

function trackFor({ tracks }: CaptionTrackList, language: string): CaptionTrack | undefined {
  const [automatic, written] = [true, false].map((auto) => tracks.filter((track) => track.auto === auto));
  return (
    written?.find((track) => track.languageCode.toLowerCase() === language) ??
    written?.find(isIn(language)) ??
    automatic?.find((track) => isIn(language)(track) && !isVariant(track)) ??
    automatic?.find(isIn(language))
  );
}

function asItIs(track: CaptionTrack, note = ''): TrackChoice {
  return {
    track,
    tlang: '',
    languageName: plainName(track),
    auto: track.auto,
    translated: false,
    note,
  };
}

function translation(list: CaptionTrackList, own: CaptionTrack, language: string): TrackChoice | undefined {
  const { tracks, translations } = list;
  const source = own.translatable ? own : tracks.find(({ translatable }) => translatable);
  const target =
    translations.find((each) => each.languageCode.toLowerCase() === language) ??
    translations.find((each) => baseLanguage(each.languageCode) === language);
  if (!source || (!target && translations.length > 0)) return undefined;
  const tlang = target?.languageCode ?? language;
  return {
    track: source,
    tlang,
    languageName: nameOfLanguage(list, baseLanguage(tlang)),
    auto: source.auto,
    translated: true,
    note: '',
  };
}

/** Undefined when there are no tracks. Without a language, that of the video itself. */
export function chooseTrack(list: CaptionTrackList, requested = ''): TrackChoice | undefined {
  const spoken = originalLanguage(list);
  const own = trackFor(list, spoken) ?? defaultTrack(list);
  if (!own) return undefined;
  const language = languageCode(requested, list.translations);
  if (!language) {
    const note = `"${requested}" is not a language this recognises, so this is the video's own language.`;
    return asItIs(own, requested && note);
  }
  const track = trackFor(list, language);
  if (track) return asItIs(track);
  return (
    translation(list, own, language) ??
    asItIs(
      own,
      `There are no ${nameOfLanguage(list, language)} captions and YouTube cannot translate this one, so this is ${nameOfLanguage(list, spoken)}.`,
    )
  );
}
