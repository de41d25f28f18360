// The state of the Kokoro voice on this computer, as the settings show it.
export interface VoiceStatus {
  state: 'missing' | 'damaged' | 'ready';
  loaded: boolean;
  megabytes: number;
  /** For the user. */
  message: string;
}
