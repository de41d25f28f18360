import { expect, test } from 'vitest';
import { matchAgentSongRequest, matchPlayRequest } from './agent-requests.ts';
import { matchSongTrigger } from './song-trigger.ts';

test.each([
  ['What song is this?', { hint: '', before: '' }],
  ["Hey, what's this song, please", { hint: '', before: '' }],
  ['what song is this the one that goes la la la', { hint: 'the one that goes la la la' }],
  ["what song is this and don't play it", { play: 'dont-play' }],
  ['what song is this, play it on Spotify', { play: 'play' }],
  ['ايه اسم الاغنيه دي وشغلها', { play: 'play' }],
  ['ايه اسم الاغنيه دي وما تشغلهاش', { play: 'dont-play' }],
  ['يا باشا إيه اسم الأغنية دي لو سمحت؟', { before: '' }],
  ['I love this part. What song is this?', { before: 'I love this part.', hint: '' }],
  ['Send it, and oh, what’s that song', { before: 'Send it, and oh' }],
  ['what song is this right now', null],
  ['I love this part what song is this', null],
  ['I love this. What song is this, and play it', null],
  ['what song is this please thanks', null],
  ['حلوه. ايه اسم الاغنيه دي', null],
  ['and play it', null],
])('a dictation of "%s"', (text, trigger) => {
  const found = matchSongTrigger(text);
  if (trigger) expect(found).toMatchObject(trigger);
  else expect(found).toBeNull();
});

test.each([
  ['Hey Dorvane, can you tell me what song is playing right now?', { hint: '' }],
  ["who sings this, and don't put it on", { hint: '', play: 'dont-play' }],
  ['find out the name of this song and play it', { hint: '', play: 'play' }],
  ["what's the song that goes hello from the other side", { hint: 'hello from the other side' }],
  ['ايه اسم الاغنية اللي بتقول القمر نايم', { hint: 'القمر نايم' }],
  ['what is the name of the song that goes with this video', { hint: '' }],
  ['identify the song from clip.mp4', null],
  ['مين اللي بيغني ده', { hint: '' }],
  ['مين بيغني تملي معاك؟', null],
  ['what song should I play at my party', null],
  ['what is this song about', null],
  ["don't shazam this", null],
  ['write a song like this', null],
  ['identify this song for me because my friend wants to know what it is called', null],
])('the agent is told "%s"', (text, request) => {
  expect(matchAgentSongRequest(text)).toEqual(request);
});

test.each([
  ['Play Blue Morning on Spotify', 'Blue Morning', 'spotify'],
  ['شغل لي Blue Morning على سبوتيفاي', 'Blue Morning', 'spotify'],
  ['Could you play some Fairuz on YouTube, please?', 'Fairuz', 'youtube'],
  // A closer is a word, and not the end of one.
  ['play pretty woman on spotify', 'pretty woman', 'spotify'],
  ['play some music on spotify', null],
  ['play the next song on spotify', null],
  ['Play my workout playlist on Spotify', null],
  ['Play My Way on Spotify', 'My Way', 'spotify'],
  ['شغل الفيديو ده على يوتيوب', null],
  ['شغل موسيقى على سبوتيفاي', null],
  ['play Blue Morning on YouTube and then turn it up', null],
  ['play Blue Morning on YouTube Music', null],
  ["don't play Blue Morning on Spotify", null],
])('an order to play: "%s"', (text, query, player?) => {
  expect(matchPlayRequest(text)).toEqual(query === null ? null : { query, player });
});
