import { expect, it, test } from 'vitest';
import { lineAt, participant } from '../../../../../../test/support/meetings/wraps.ts';
import type { MeetChannel } from '../../../../../shared/meetings/segments.ts';
import type { SpanSource } from '../../speakers/spans.ts';
import type { ChannelVoices } from '../records.ts';
import { matchSelf } from '../voiceprint/match-self.ts';
import {
  assignByVoice,
  describeVoiceDecision,
  type VoiceContext,
  type VoiceDecision,
} from './assign-by-voice.ts';
import { nameVoices } from './name-voices.ts';
import { voiceForSpan } from './voice-for-span.ts';

/** Each voice with its turns, in seconds. */
function voicesOf(channel: MeetChannel, spoken: Record<string, [number, number][]>): ChannelVoices {
  const turns = Object.entries(spoken).flatMap(([voice, times]) =>
    times.map(([start, end]) => ({ voice, channel, start: start * 1000, end: end * 1000 })),
  );
  const voices = Object.keys(spoken).map((id) => {
    const own = turns.filter(({ voice }) => voice === id);
    const speechMs = own.reduce((total, { start, end }) => total + end - start, 0);
    return { id, channel, centroid: new Float32Array(2), speechMs, firstMs: own[0]!.start };
  });
  return { voices, turns: turns.sort((one, other) => one.start - other.start) };
}
const span = (name: string, start: number, end: number, source: SpanSource = 'active-speaker') => ({
  name,
  start: start * 1000,
  end: end * 1000,
  source,
});

test.each([
  ['clearly one person', [span('Ana', 0, 7), span('Ben', 7, 9)], ['Ana', 0.805]],
  ['nearly as much another', [span('Ana', 0, 5.5), span('Ben', 5.5, 9.5)], null],
  ['introduced', [span('Ana', 0, 1, 'self-intro')], ['Ana', 0.8]],
  [
    'introduced, but seen as another for a moment',
    [span('Ana', 0, 1, 'self-intro'), span('Ben', 2, 3)],
    null,
  ],
])('a voice that is %s', (_, spans, expected) => {
  const { turns } = voicesOf('system', { a: [[0, 10]] });
  const named = nameVoices(turns, spans).get('a');
  expect(named ? [named.name, Number(named.confidence.toFixed(3))] : null).toEqual(expected);
});

test.each([
  ['its name', [span('Ana', 0, 20), span('Ben', 60, 90)], ['Ana', 'Ben']],
  ['none for a few seconds that may have been somebody else’s', [span('Ana', 0, 8)], [undefined, undefined]],
])('a voice that goes on after the helper went away keeps %s', (_, spans, expected) => {
  const { turns } = voicesOf('system', {
    a: [
      [0, 20],
      [200, 400],
    ],
    b: [
      [60, 90],
      [400, 600],
    ],
  });
  const names = nameVoices(turns, spans);
  expect(['a', 'b'].map((voice) => names.get(voice)?.name)).toEqual(expected);
});

it('tells how far a voice has a line to itself', () => {
  const { turns } = voicesOf('system', { a: [[0, 0.8]], b: [[0.8, 1]] });
  expect(voiceForSpan({ start: 0, end: 1000 }, turns)).toEqual({ voice: 'a', share: 0.8 });
  expect(voiceForSpan({ start: 0, end: 1000 }, [{ ...turns[0]!, end: 300 }]).share).toBeCloseTo(0.6);
  expect(voiceForSpan({ start: 2000, end: 3000 }, turns)).toEqual({ voice: null, share: 0 });
});

const context = (fields: Partial<VoiceContext>): VoiceContext => ({
  mic: null,
  system: null,
  spans: [],
  roster: [participant('Ana Ruiz', { personId: 'p1', aliases: ['Ana'] })],
  selfName: 'Sam',
  selfPersonId: 'self',
  self: null,
  ...fields,
});

it('names the call by its voices, with one label for each that is unnamed', () => {
  const system = voicesOf('system', {
    'system-1': [[0, 10]],
    'system-2': [[10, 20]],
    'system-3': [[20, 30]],
  });
  const segments = [
    lineAt(20_000, 29_000, 'third'),
    lineAt(0, 9000, 'first'),
    lineAt(10_000, 19_000, 'second'),
    lineAt(40_000, 41_000, 'nobody'),
    lineAt(50_000, 51_000, 'seen'),
    lineAt(60_000, 61_000, 'mine', { channel: 'mic' }),
  ];
  const decisions: VoiceDecision[] = [];
  const spans = [span('ana', 10, 20), span('Cleo', 50, 51)];
  const named = assignByVoice(segments, context({ system, spans }), decisions);
  expect(named?.map(({ speaker, personId, voice }) => [speaker, personId, voice])).toEqual([
    ['Speaker 2', null, 'system-3'],
    ['Speaker 1', null, 'system-1'],
    ['Ana Ruiz', 'p1', 'system-2'],
    ['Speaker 3', null, undefined],
    ['Cleo', null, undefined],
    ['Sam', 'self', undefined],
  ]);
  expect(decisions.map(describeVoiceDecision)[2]).toBe(
    '0:10 system — system-2 via voice named by active-speaker at 0.92 → Ana Ruiz',
  );
  expect(assignByVoice(segments, context({}))).toBeNull();
});

const room = voicesOf('mic', { 'mic-1': [[0, 4]], 'mic-2': [[5, 15]] });
const inRoom = [
  lineAt(0, 4000, 'one', { channel: 'mic' }),
  lineAt(5000, 15_000, 'other', { channel: 'mic' }),
];
const onCall = voicesOf('system', { 'system-1': [[20, 30]] });
const known = (similarity: number) => {
  const voices = room.voices.map((voice, index) => ({
    ...voice,
    centroid:
      index === 0 ? Float32Array.of(1, 0) : Float32Array.of(similarity, Math.sqrt(1 - similarity ** 2)),
  }));
  return matchSelf(voices, Float32Array.of(1, 0));
};

test.each<[string, Partial<VoiceContext>, string[]]>([
  ['whoever speaks most is the user', {}, ['Speaker 1', 'Sam']],
  ['the enrolled voice is', { self: known(0.1) }, ['Sam', 'Speaker 1']],
  ['with somebody on a call, both are', { system: onCall }, ['Sam', 'Sam']],
  ['but not a voice that is clearly another', { system: onCall, self: known(0.1) }, ['Sam', 'Speaker 2']],
  ['nor is one that is somewhat alike', { system: onCall, self: known(0.3) }, ['Sam', 'Sam']],
])('on the microphone: %s', (_, fields, speakers) => {
  const named = assignByVoice(inRoom, context({ mic: room, ...fields }));
  expect(named?.map(({ speaker }) => speaker)).toEqual(speakers);
});
