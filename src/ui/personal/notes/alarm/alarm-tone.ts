// Plays the alarm tone for as long as the alarm window lives. Bursts are put on the output's own timeline a little ahead,
// so that a busy page does not stumble.
import { useEffect, useRef } from 'react';
import * as tone from '../../../../shared/notes/alarm-tone.ts';

const FIRST_BURST_IN_S = 0.05;
const AHEAD_S = 1.5;
const SCHEDULE_EVERY_MS = 400;
const SILENCE = 0.0001;
const ATTACK_S = 0.005;
const RELEASE_S = 0.01;
/** The oscillator outlasts its envelope, so that no beep ends in a click. */
const TAIL_S = 0.02;
const DUCK_TIME_S = 0.08;

class AlarmTone {
  readonly #audio = new AudioContext();
  readonly #rise = new GainNode(this.#audio, { gain: tone.ALARM_START_GAIN });
  readonly #duck = new GainNode(this.#audio);
  readonly #timer: ReturnType<typeof setInterval>;
  #nextBurst: number;

  constructor() {
    const now = this.#audio.currentTime;
    this.#rise.connect(this.#duck).connect(this.#audio.destination);
    this.#rise.gain.setValueAtTime(tone.ALARM_START_GAIN, now);
    this.#rise.gain.linearRampToValueAtTime(tone.ALARM_FULL_GAIN, now + tone.ALARM_RAMP_S);
    this.#nextBurst = now + FIRST_BURST_IN_S;
    void this.#audio.resume();
    this.#schedule();
    this.#timer = setInterval(() => this.#schedule(), SCHEDULE_EVERY_MS);
  }

  setDucked(ducked: boolean): void {
    this.#duck.gain.setTargetAtTime(ducked ? tone.ALARM_DUCKED : 1, this.#audio.currentTime, DUCK_TIME_S);
  }

  stop(): void {
    clearInterval(this.#timer);
    if (this.#audio.state !== 'closed') void this.#audio.close();
  }

  #schedule(): void {
    while (this.#nextBurst < this.#audio.currentTime + AHEAD_S) {
      for (let index = 0; index < tone.ALARM_BEEPS; index++) this.#beep(index);
      this.#nextBurst += tone.ALARM_CYCLE_S;
    }
  }

  #beep(index: number): void {
    const start = this.#nextBurst + index * (tone.ALARM_BEEP_S + tone.ALARM_BEEP_GAP_S);
    const end = start + tone.ALARM_BEEP_S;
    const frequency = tone.ALARM_PITCHES[index % 2 === 0 ? 0 : 1];
    const oscillator = new OscillatorNode(this.#audio, { type: tone.ALARM_WAVE, frequency });
    const envelope = new GainNode(this.#audio, { gain: SILENCE });
    envelope.gain.setValueAtTime(SILENCE, start);
    envelope.gain.exponentialRampToValueAtTime(tone.ALARM_BEEP_LEVEL, start + ATTACK_S);
    envelope.gain.setValueAtTime(tone.ALARM_BEEP_LEVEL, end - RELEASE_S);
    envelope.gain.exponentialRampToValueAtTime(SILENCE, end);
    oscillator.connect(envelope).connect(this.#rise);
    oscillator.start(start);
    oscillator.stop(end + TAIL_S);
  }
}

/** `stop` silences it for good. Without an audio output there is no tone. */
export function useAlarmTone(ducked: boolean): { stop: () => void } {
  const playing = useRef<AlarmTone>(undefined);

  useEffect(() => {
    try {
      playing.current = new AlarmTone();
    } catch (error) {
      console.warn('[alarm] there is no audio output:', error);
    }
    return () => playing.current?.stop();
  }, []);

  useEffect(() => playing.current?.setDucked(ducked), [ducked]);

  return { stop: () => playing.current?.stop() };
}
