import { describe, expect, it, test } from 'vitest';
import { footageRoute, routeVideo, videoRequest, wholeRequest } from './video-request.ts';
import { formatIn } from './details.ts';

describe('a request for a video', () => {
  test.each([
    [
      'make a 30 second vertical video about coffee with a voiceover',
      { from: 'topic', topic: 'coffee', format: '9:16', seconds: 30 },
    ],
    [
      'make a video about the Fortune 500 and send it to my team',
      { from: 'topic', topic: 'the Fortune 500' },
    ],
    ['turn this into a video', { from: 'last', topic: '' }],
    ['make a video of that report', { from: 'last', topic: '' }],
    ['اعمل فيديو عن التقرير ده', { from: 'last', topic: '' }],
    ['open the video and make a reel', { from: 'last' }],
    ['a 2 minute explainer video on tides', { seconds: 120, topic: 'tides' }],
    ['make an explainer video', { topic: 'explainer' }],
    ['make a short video', { from: 'last', topic: '' }],
    ['make a video of report.pdf', { from: 'file' }],
    ['make a reel from my photos', { from: 'media' }],
    ['اعمل فيديو عن القهوة', { from: 'topic', topic: 'القهوة' }],
    ['اعمل فيديو عن القهوة 30 ثانية مع تعليق صوتي', { topic: 'القهوة', seconds: 30 }],
    ['make a video about the music of the 80s', { topic: 'the music of the 80s' }],
    ['اعمل فيديو عن القهوة لمدة دقيقة من فضلك', { topic: 'القهوة', seconds: 60 }],
    ['اعمل فيديو عن القهوة مدته ٣٠ ثانية', { topic: 'القهوة', seconds: 30 }],
    ['أنشئ فيديو مدته خمس وأربعون ثانية عن القهوة بتعليق صوتي', { topic: 'القهوة', seconds: 45 }],
    ['اعمل فيديو عن القهوة في 3 دقائق', { topic: 'القهوة', seconds: 180 }],
    ['make a half-minute video about tea', { topic: 'tea', seconds: 30 }],
    ['make a video about tea, half a minute', { topic: 'tea', seconds: 30 }],
    ['make a video about coffee 30 seconds long', { topic: 'coffee', seconds: 30 }],
    ['make a video about 5 minute crafts, 20s', { topic: '5 minute crafts', seconds: 20 }],
    ['make a 1 minute 30 second video about tea', { seconds: 90 }],
    ['make a 30 second video about my 10 minute workout', { seconds: 30 }],
    ['make a video about coffee that is 30 seconds long', { topic: 'coffee', seconds: 30 }],
    ['make a video about coffee, 20s, square', { topic: 'coffee', seconds: 20, format: '1:1' }],
    ['make a 45s video about 80s music', { topic: '80s music', seconds: 45 }],
    ['make a video about 1980s cars in 20 secs', { topic: '1980s cars', seconds: 20 }],
    ['make a video about the moons of Mars in 16:9', { topic: 'the moons of Mars', format: '16:9' }],
    ['A video about coffee, make it 30 seconds', { from: 'topic', topic: 'coffee', seconds: 30 }],
    ['اعمل فيديو عن القهوة وخليه 30 ثانية', { from: 'topic', topic: 'القهوة', seconds: 30 }],
    ['for my class, turn that into a video', { from: 'last', topic: '' }],
    ['a video about how to make it in Hollywood', { topic: 'how to make it in Hollywood' }],
    ['make a one-minute square video of Mars', { topic: 'Mars', seconds: 60, format: '1:1' }],
  ])('%j', (text, expected) => {
    expect(videoRequest(text)).toMatchObject(expected);
  });

  test('takes no name for a length', () => {
    expect(videoRequest('make a video about our guide Youssef Amin')?.seconds).toBeUndefined();
  });

  it('takes no decade for a length', () => {
    expect(videoRequest('make a video about the music of the 80s')).not.toHaveProperty('seconds');
  });

  it('takes no shape from its topic', () => {
    for (const topic of ['our market on the town square', 'landscape gardening', 'the new slides'])
      expect(videoRequest(`make a video about ${topic}`)).not.toHaveProperty('format');
  });

  it('is not one to watch, nor a long text', () => {
    expect(videoRequest('watch this video')).toBeNull();
    expect(videoRequest(`make a video about ${'x'.repeat(581)}`)).toMatchObject({ from: 'topic' });
    expect(videoRequest(`make a video about ${'x'.repeat(582)}`)).toBeNull();
  });
});

describe('a whole request', () => {
  test.each([
    ['make a video about volcanoes', 'volcanoes'],
    [
      'Please make me a quick 30 second vertical video about the Fortune 500 with a voiceover.',
      'the Fortune 500',
    ],
    ['create a reel on how tides work', 'how tides work'],
    ['make a video, 20 seconds, about coffee', 'coffee'],
    ['make a short explaining black holes', 'black holes'],
    ['make a video about Leonardo da Vinci', 'Leonardo da Vinci'],
    ['make a video about the premiere', 'the premiere'],
    ['turn the French Revolution into a short video', 'the French Revolution'],
    ['turn that into a video', ''],
    ['make it a short video', ''],
    ['make a video of that report', ''],
    ['اعمل فيديو عن القهوة', 'القهوة'],
    ['اعملي فيديو قصير عن البراكين', 'البراكين'],
    ['أنشئ لي فيديو مدته ثلاثين ثانية عن البراكين', 'البراكين'],
    ['حوله لفيديو', ''],
  ])('makes a video: %j', (text, topic) => {
    expect(wholeRequest(text)).toMatchObject({ from: topic ? 'topic' : 'last', topic });
  });

  test.each([
    'give me a short summary of my inbox',
    'convert this video to mp3',
    'turn this video into a gif',
    'turn up the video',
    'make a short list of things to buy',
    'make it short',
    'make it a vertical video',
    'make my answer short',
    'make the video louder',
    'make this video full screen',
    'make a video call to Sara',
    'make a playlist of short videos',
    'create a folder for my videos',
    'create a short link',
    'build a video player',
    'do a short walk with me at five',
    'i want to watch a video about cats',
    'give me a clip of the match',
    'i need a hair clip',
    'make a clip board note',
    'make a video about volcanoes, and have a man read it',
    'make a video about food and music in Cairo',
    'make a video about how to say thank you',
    'اعمل فيديو عن عيادتنا: الكشف بمية جنيه، والجمعة إجازة',
    'make a video of my screen',
    'make a video of the meeting',
    'make a video for my mom',
    'make a video for instagram',
    'make an explainer video',
    'make a video from report.pdf',
    'make a video about cats and send it to my sister',
    'make a video about cats and then open Spotify',
    'make a video about tides and turn off the lights',
    'make a video about cats after that open Spotify',
    'make a video about cats send it to Sara',
    'اعمل فيديو عن القهوة واقفل النور',
    'write a report on cats and make a video',
    'make a video about my trip in CapCut',
    'make a video about cats using Premiere',
    'cut the silences from my recording',
    'اعمل ملخص لشهر أبريل',
    'اعمل مكالمة فيديو مع سارة',
    'اعمل الفيديو أقصر',
    'حول الفيديو ده ل mp3',
    'سوي قائمة مقاطع',
    'عايز اتفرج على فيديو',
    'افتح فيديو عن القطط',
    `make a video about ${'x'.repeat(182)}`,
  ])('is left to the model: %j', (text) => {
    expect(wholeRequest(text)).toBeNull();
  });
});

describe('an edit of footage', () => {
  test.each([
    ['cut the silences from my recording', { target: 'in-app' }],
    ['edit my video in CapCut', { target: 'app', app: 'capcut', skill: 'capcut.edit' }],
    ['make a video about our trip with Premiere', { target: 'app', app: 'premiere', skill: 'premiere.edit' }],
    ['put captions on my clip about the premiere in After Effects', { target: 'app', app: 'aftereffects' }],
    ['اعمل فيديو عن الرحلة في دافنشي', { target: 'app', app: 'davinci' }],
  ])('%j', (text, route) => {
    expect(routeVideo(text)).toBe('footage');
    expect(footageRoute(text)).toMatchObject(route);
  });

  it('is not one because of its topic', () => {
    for (const text of [
      'make a video about the premiere',
      'اعمل فيديو عن دافنشي',
      'make a video about captions',
    ]) {
      expect(routeVideo(text)).toBe('generate');
    }
  });
});

test.each([
  ['an Instagram story with my tips', '9:16'],
  ['اعمل فيديو للستوري', '9:16'],
  ['فيديو يوتيوب عن القهوة', '16:9'],
  ['make a YouTube short about coffee', '9:16'],
  ['make a short YouTube video about coffee', '16:9'],
  ['for the upright screen in our window', '9:16'],
  ['tell the story of my grandfather', undefined],
])('%j names the shape %j', (text, format) => {
  expect(formatIn(text)).toBe(format);
});
