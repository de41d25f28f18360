import { describe, expect, it } from 'vitest';
import { hum, mix, noise, tune } from '../../../../../test/support/music/tunes.ts';
import { type LibraryEntry, nameFrom, newEntry } from './entry.ts';
import { hashesOf } from './fingerprint.ts';
import { compareHum } from './hum-match.ts';
import { melodyFromPcm, packMelody, unpackMelody } from './melody.ts';
import { recogniseTrack } from './recognise-track.ts';

const RATE = 16_000;
const TRACK_SECONDS = 30;

function track(name: string, samples: Float32Array): LibraryEntry {
  return newEntry({ file: `/music/${name}.mp3`, size: 1, mtimeMs: 1 }, hashesOf(samples), '');
}

const tracks = Array.from({ length: 8 }, (_, index) => tune(index + 1, TRACK_SECONDS));
const library = tracks.map((samples, index) => track(`Artist ${index} - Tune ${index}`, samples));
const excerpt = (index: number) => tracks[index]!.slice(9.3 * RATE, 19.3 * RATE);
const recognise = (samples: Float32Array, entries = library) => recogniseTrack(hashesOf(samples), entries);

describe('a recording and the tracks of a folder', () => {
  it.each([0, 3, 7])('names track %i through heavy noise', (index) => {
    const found = recognise(mix(excerpt(index), noise(10, 0.4)));
    expect(found).toMatchObject({ title: `Tune ${index}`, artist: `Artist ${index}` });
  });

  it('names nothing for unknown tunes, noise and silence, however few tracks there are', () => {
    const unknown = [...Array.from({ length: 8 }, (_, index) => tune(100 + index, 10)), noise(10, 0.2)];
    for (const sound of [...unknown, new Float32Array(10 * RATE)]) {
      expect(recognise(sound)).toBeNull();
      expect(recognise(sound, library.slice(0, 1))).toBeNull();
    }
  });

  it('names a song that the folder holds twice, and is then less sure', () => {
    const copy = track('Copy', mix(tracks[2]!, noise(TRACK_SECONDS, 0.01)));
    expect(recognise(excerpt(2), [...library, copy])).toMatchObject({ title: 'Tune 2' });
    expect(recognise(excerpt(2), [...library, copy])?.confidence).toBeLessThan(0.6);
    expect(recognise(excerpt(2))?.confidence).toBeGreaterThan(0.75);
  });
});

it.each([
  ['01 - Some Artist - Some Title.mp3', { artist: 'Some Artist', title: 'Some Title' }],
  ['03. Track Name.mp3', { title: 'Track Name' }],
  ['1-03 Track Name.m4a', { title: 'Track Name' }],
  ['03 Track Name.m4a', { title: 'Track Name' }],
  ['07 - .flac', { title: '07 -' }],
])('reads "%s"', (file, named) => {
  expect(nameFrom(`/music/${file}`)).toEqual(named);
});

describe('a hummed tune', () => {
  const NOTES = [60, 64, 62, 67, 65, 60, 59, 62];

  it('has the same melody in every key', () => {
    const melody = melodyFromPcm(hum(NOTES));
    expect(melody).toEqual([4, -2, 5, -2, -5, -1, 3]);
    expect(melodyFromPcm(hum(NOTES.map((note) => note - 5)))).toEqual(melody);
    expect(melodyFromPcm(new Float32Array(RATE))).toEqual([]);
  });

  it('names a track only where it fits better than any tune would', () => {
    const whole = [3, 5, -1, -4, 2, 2, -7, 1, 4, -2, 5, -2, -5, -1, 3, 3, -8, 12];
    const facts = { file: '/music/Song.mp3', size: 1, mtimeMs: 1 };
    const entries = [whole, [-9, 9, -9, 9, -9], []].map((melody) =>
      newEntry(facts, hashesOf(new Float32Array()), packMelody(melody)),
    );
    const find = (melody: number[]) => compareHum(melody, entries);
    expect(find([4, -2, 5, -1, -5, -1])).toMatchObject({ candidates: 2, match: { title: 'Song' } });
    expect(find([-11, 7, 11, -7, 11])).toMatchObject({ match: null, isTooShort: false });
    // These steps fit as well backwards.
    expect(find([5, -2, -2, 5])).toMatchObject({ match: null });
    expect(find([4, -2, 5])).toMatchObject({ match: null, isTooShort: true });
  });

  it('is packed as text', () => {
    expect(packMelody([-24, 0, 24])).toBe('!9Q');
    expect(unpackMelody('!9Q')).toEqual([-24, 0, 24]);
  });
});
