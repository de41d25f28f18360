// Sentences that can be told apart wherever they end up, and the "audio" that stands for each.

const KINDS = [
  'small',
  'large',
  'heavy',
  'narrow',
  'broken',
  'dusty',
  'shiny',
  'cheap',
  'wooden',
  'ancient',
  'lovely',
];
const COLOURS = ['red', 'green', 'blue', 'yellow', 'purple', 'brown', 'black', 'white', 'pink', 'golden'];
const THINGS = ['ladder', 'basket', 'carpet', 'bicycle', 'kettle', 'blanket', 'mirror', 'wagon', 'bucket'];

/** Neighbours differ in most words, or one would be taken for an echo of the last. The fillers call for a clean-up. */
const FRAMES = [
  'My brother sort of wants to buy that * for the office before the spring.',
  'Nobody could explain why our * was standing in the garden and everything.',
  'We found her * behind the shelves of the school library or something.',
  'Your accountant kind of thinks this * costs far too much money.',
  'They carried his * across the bridge during a storm or whatever.',
  'Somebody at the airport asked about their * again yesterday I guess.',
  'It would be wise to sell my * and stuff while prices are high.',
];

/** Five seconds at the bar's bit rate. */
export const PIECE_MS = 5000;
const PIECE_BYTES = 15_000;

/** The three lengths share no factor, so the first 990 sentences each have their own. */
export function markOf(sentence: number): string {
  return [KINDS, COLOURS, THINGS].map((words) => words[sentence % words.length]).join(' ');
}

export function textOf(sentence: number): string {
  return FRAMES[sentence % FRAMES.length]?.replace('*', markOf(sentence)) ?? '';
}

export function audioFor(sentence: number): Uint8Array {
  const audio = new Uint8Array(PIECE_BYTES).fill(7);
  new DataView(audio.buffer).setUint32(0, sentence);
  return audio;
}

export function sentenceIn(audio: Buffer): number {
  return audio.readUInt32BE(0);
}
