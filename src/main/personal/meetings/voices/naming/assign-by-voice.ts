// Names the speaker of every line by the voice that is heard in it.
import { minutesAndSeconds, SECOND_MS } from '../../../../../shared/basics/time.ts';
import { MIN_NAMED_CONFIDENCE } from '../../../../../shared/meetings/display.ts';
import type { MeetChannel, MeetSegment } from '../../../../../shared/meetings/segments.ts';
import type { RosterPerson } from '../../../../../shared/meetings/view.ts';
import { speakerLabels } from '../../speakers/assign.ts';
import { matchRoster } from '../../speakers/match-roster.ts';
import { attribute, type SpeakerSpan } from '../../speakers/spans.ts';
import { Timeline } from '../../speakers/timeline.ts';
import type { MeetingVoices } from '../records.ts';
import type { SelfMatch } from '../voiceprint/match-self.ts';
import { nameVoices } from './name-voices.ts';
import { voiceForSpan, type VoiceShare } from './voice-for-span.ts';

/** What a line can lose of its confidence for being shared with other voices. */
const LEAST_NAMED_SHARE = 0.75;
const LEAST_OWN_SHARE = 0.85;
const MOST_SPEECH_CONFIDENCE = 0.7;
/** When somebody was heard on a call, the microphone is the user's, except for a voice that is clearly another's. */
const STRANGER = { share: 0.6, similarity: 0.2, speechMs: 3000 };

export interface VoiceContext extends MeetingVoices {
  spans: readonly SpeakerSpan[];
  roster: readonly RosterPerson[];
  selfName: string;
  selfPersonId: string;
  /** Null without an enrolled voice. */
  self: SelfMatch | null;
}

interface SelfVoice {
  voice: string | null;
  confidence: number;
  via: 'voiceprint' | 'voiceprint, no match' | 'most speech' | 'none';
}

/** How one line came by its speaker, for the log. */
export interface VoiceDecision {
  segmentId: string;
  channel: MeetChannel;
  start: number;
  voice: string | null;
  resolved: string;
  confidence: number;
  via: string;
}

type Naming = Pick<MeetSegment, 'speaker' | 'personId'> & Pick<VoiceDecision, 'confidence' | 'via'>;

function selfVoice({ mic, self }: Pick<VoiceContext, 'mic' | 'self'>): SelfVoice {
  const voices = mic?.voices ?? [];
  const [first, ...others] = voices;
  if (!first) return { voice: null, confidence: 0, via: 'none' };
  if (self)
    return self.voice === null
      ? { voice: null, confidence: 0, via: 'voiceprint, no match' }
      : { voice: self.voice, confidence: self.confidence, via: 'voiceprint' };
  const loudest = others.reduce((most, each) => (each.speechMs > most.speechMs ? each : most), first);
  const confidence = others.length > 0 ? MOST_SPEECH_CONFIDENCE : 1;
  return { voice: loudest.id, confidence, via: 'most speech' };
}

class VoiceNaming {
  readonly #context: VoiceContext;
  /** Else everybody was in the room. */
  readonly #hasCall: boolean;
  readonly #user: SelfVoice;
  readonly #names: ReturnType<typeof nameVoices>;
  readonly #spans: Timeline<SpeakerSpan>;
  readonly #labelOf = speakerLabels();

  constructor(context: VoiceContext) {
    const { mic, system, spans } = context;
    this.#context = context;
    this.#hasCall = Boolean(system?.voices.length);
    this.#user = selfVoice(context);
    this.#names = nameVoices(system?.turns ?? [], spans);
    this.#spans = new Timeline(spans);
    // Numbers go by who spoke first, and not by whose line comes first.
    const unnamed = [
      ...(system?.voices ?? []).filter(({ id }) => !this.#names.has(id)),
      ...(this.#hasCall ? [] : (mic?.voices ?? []).filter(({ id }) => id !== this.#user.voice)),
    ];
    for (const { id } of unnamed.sort((one, other) => one.firstMs - other.firstMs)) this.#labelOf(id);
  }

  nameOf(segment: MeetSegment, heard: VoiceShare): Naming {
    if (segment.channel === 'system') return this.#onCall(segment, heard);
    return this.#hasCall ? this.#besideCall(heard) : this.#inRoom(heard);
  }

  #asUser(confidence: number, via: string): Naming {
    const { selfName, selfPersonId } = this.#context;
    return { speaker: selfName, personId: selfPersonId, confidence, via };
  }

  #labelled(key: string | null, confidence: number, via: string): Naming {
    return { speaker: this.#labelOf(key), personId: null, confidence, via };
  }

  #named(name: string, confidence: number, via: string): Naming {
    const person = matchRoster(name, this.#context.roster);
    return { speaker: person?.name ?? name, personId: person?.personId ?? null, confidence, via };
  }

  #besideCall({ voice, share }: VoiceShare): Naming {
    const { mic, self } = this.#context;
    const isStranger =
      voice !== null &&
      self !== null &&
      self.voice !== null &&
      voice !== self.voice &&
      share >= STRANGER.share &&
      self.scores.some((score) => score.voice === voice && score.similarity < STRANGER.similarity) &&
      mic?.voices.some(({ id, speechMs }) => id === voice && speechMs >= STRANGER.speechMs);
    return isStranger
      ? this.#labelled(voice, share, 'not the enrolled voice')
      : this.#asUser(1, 'microphone');
  }

  #inRoom({ voice, share }: VoiceShare): Naming {
    const user = this.#user;
    if (voice === null) return this.#asUser(1, 'microphone');
    if (user.voice === null) return this.#asUser(MOST_SPEECH_CONFIDENCE, 'no voiceprint match');
    if (voice === user.voice)
      return this.#asUser(Math.min(1, user.confidence * Math.max(share, LEAST_OWN_SHARE)), user.via);
    return this.#labelled(voice, share, 'another voice in the room');
  }

  #onCall(segment: MeetSegment, { voice, share }: VoiceShare): Naming {
    if (voice === null) {
      const { name, confidence, source } = attribute(
        segment,
        this.#spans.overlapping(segment.start, segment.end),
      );
      return name !== null && confidence >= MIN_NAMED_CONFIDENCE
        ? this.#named(name, confidence, `timeline (${source})`)
        : this.#labelled(null, 0, 'nothing');
    }
    const known = this.#names.get(voice);
    const confidence = (known?.confidence ?? 0) * Math.max(share, LEAST_NAMED_SHARE);
    return known && confidence >= MIN_NAMED_CONFIDENCE
      ? this.#named(known.name, confidence, `voice named by ${known.source}`)
      : this.#labelled(voice, share, 'unnamed voice');
  }
}

/** Null when neither side has a voice. `decisions` receives one for each line. */
export function assignByVoice(
  segments: readonly MeetSegment[],
  context: VoiceContext,
  decisions?: VoiceDecision[],
): MeetSegment[] | null {
  const { mic, system } = context;
  if (!mic?.voices.length && !system?.voices.length) return null;
  const naming = new VoiceNaming(context);
  const turns = { mic: new Timeline(mic?.turns ?? []), system: new Timeline(system?.turns ?? []) };
  return segments.map((segment) => {
    const { id, channel, start, end } = segment;
    const heard = voiceForSpan(segment, turns[channel].overlapping(start, end));
    const { voice } = heard;
    const { speaker, personId, confidence, via } = naming.nameOf(segment, heard);
    decisions?.push({ segmentId: id, channel, start, voice, resolved: speaker, confidence, via });
    return { ...segment, speaker, personId, speakerConfidence: confidence, ...(voice !== null && { voice }) };
  });
}

/** Without its tag. */
export function describeVoiceDecision(decision: VoiceDecision): string {
  const { start, channel, voice, via, confidence, resolved } = decision;
  const at = minutesAndSeconds(Math.floor(start / SECOND_MS));
  return `${at} ${channel} — ${voice ?? 'no voice'} via ${via} at ${confidence.toFixed(2)} → ${resolved}`;
}
