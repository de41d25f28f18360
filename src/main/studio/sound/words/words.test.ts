import { expect, test } from 'vitest';
import { expand, wordsOf } from './search-words.ts';
import { SYNONYMS } from './synonyms.ts';
import { CATID_PREFIX, UCS_CATEGORIES, UCS_CATID } from './ucs-categories.ts';
import { catIdToUcs, parseUcsName, resolveUcs } from './ucs.ts';

test('the tables agree with each other', () => {
  expect([UCS_CATID.size, CATID_PREFIX.size]).toEqual([97, 82]);
  for (const category of CATID_PREFIX.values()) expect(UCS_CATEGORIES).toHaveProperty(category);
  for (const value of UCS_CATID.values()) expect(resolveUcs(value)).toBe(value);
});

test('a category is known by its CatID and by its name', () => {
  const values: Record<string, string | null> = {
    AMBRoom: 'AMBIENCE/ROOM TONE',
    ambroom: 'AMBIENCE/ROOM TONE',
    AMBROOM: 'AMBIENCE/ROOM TONE',
    WHSH: 'WHOOSHES/WHOOSH',
    VEH: 'VEHICLES',
    VEHCar: 'VEHICLES/CAR',
    WATRSplsh: 'WATER/SPLASH',
    VEHQqq: 'VEHICLES',
    ZZZTest: null,
    '': null,
  };
  for (const [catId, value] of Object.entries(values)) expect(catIdToUcs(catId), catId).toBe(value);
  expect(resolveUcs(' Ambience - Room  Tone')).toBe('AMBIENCE/ROOM TONE');
  expect(resolveUcs('ambience>room tone')).toBe('AMBIENCE/ROOM TONE');
  expect(resolveUcs('Ambience/Nonexistent')).toBe('AMBIENCE');
  expect([resolveUcs('Kitchen'), resolveUcs('constructor')]).toEqual([null, null]);
});

test('a file name of a sound library is taken apart', () => {
  expect(parseUcsName('/a/AMBRoom_Office Hum_ABC_Library Two_Extra.wav')).toEqual({
    catId: 'AMBRoom',
    category: 'AMBIENCE/ROOM TONE',
    fxName: 'Office Hum',
    creator: 'ABC',
    source: 'Library Two_Extra',
  });
  expect(parseUcsName('DOOR-Wood_Slam.wav')).toMatchObject({
    category: 'DOORS',
    fxName: 'Slam',
    creator: null,
  });
  expect(parseUcsName('heavy_slam.wav').category).toBeNull();
  expect(parseUcsName('AMBRoom.wav').category).toBeNull();
});

test('text becomes words, and a synonym also its head', () => {
  expect(wordsOf('DoorSlam_heavy_48khz_take2')).toEqual(['door', 'slam', 'heavy']);
  expect(wordsOf('UIClick x و')).toEqual(['ui', 'click', 'و']);
  expect(expand(['Wooden', 'flyby', 'باب'])).toEqual(
    expect.arrayContaining(['wooden', 'wood', 'pass by', 'whoosh', 'door']),
  );
  expect(expand(['roomtone'])).toEqual(['roomtone', 'room tone', 'room', 'tone']);
  const listed = Object.entries(SYNONYMS).flat(2);
  expect(listed.filter((word) => word !== word.toLowerCase() || !word)).toEqual([]);
});
