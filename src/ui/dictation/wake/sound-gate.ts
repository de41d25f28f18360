// Keeps the silence of a room to the page. Each hop that is sent wakes several processes, all day long.
import { rmsOf } from '../../../shared/audio/levels.ts';

/** The detector looks back over two seconds, and takes no more than three at once. */
const LEAD_IN_HOPS = 30;
/** Sent after the last sound, so that the detector hears the speech end. */
const TAIL_HOPS = 38;
/** Below this, it does not know a voice from silence. */
const FAINTEST_LEVEL = 0.0003;
/** What is hardly louder than the room, such as its fan, is part of the room. */
const ABOVE_ROOM = 1.5;
/** By how much the room may seem louder with each hop. It doubles in about ten seconds. */
const ROOM_RISE = 1.005;

export class SoundGate {
  #held: Float32Array[] = [];
  #room = Infinity;
  #hopsToSend = TAIL_HOPS;

  /** Answers the hops to send now: none in silence, and at the first sound also those that led up to it. */
  pass(hop: Float32Array): Float32Array[] {
    const level = rmsOf(hop);
    const isSound = level > Math.max(FAINTEST_LEVEL, ABOVE_ROOM * this.#room);
    this.#room = Math.min(level, ROOM_RISE * Math.max(FAINTEST_LEVEL, this.#room));
    this.#hopsToSend = isSound ? TAIL_HOPS : this.#hopsToSend - 1;
    this.#held.push(hop);
    if (this.#hopsToSend >= 0) return this.#held.splice(0);
    if (this.#held.length > LEAD_IN_HOPS) this.#held.shift();
    return [];
  }
}
