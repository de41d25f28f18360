// Settings > Sounds: the cues, and what happens to other audio while the microphone is open.
import { amount, choice, toggle } from '../setting.ts';

export const SOUND_RECORDS = {
  dictationSounds: toggle({
    starts: true,
    label: 'Sounds',
    detail:
      'A tone when it starts listening, one when it stops, and a low one when something needs doing again.',
    pane: 'sounds',
    row: 'shown',
    agent: { id: 'sounds.on', names: 'sounds|beeps?|chimes?|tones' },
  }),
  soundVolume: amount({
    starts: 0.5,
    min: 0,
    max: 1,
    step: 0.05,
    unit: '%',
    label: 'Sound volume',
    pane: 'sounds',
    agent: {
      id: 'sounds.volume',
      names: 'sound volume|(?:sounds|beeps) (?:louder|quieter|volume)',
    },
  }),
  muteMusicWhileDictating: toggle({
    starts: true,
    label: 'Quieten the machine while talking',
    detail: "Pauses what's playing while the microphone is open, then carries on where it was.",
    pane: 'sounds',
    needs: 'media-session',
    agent: {
      id: 'sounds.quietMachine',
      names: 'quieten|pause (?:the )?music|mute (?:the )?(?:music|machine)',
    },
  }),
  dictationAudio: choice({
    starts: 'pause',
    options: [
      { value: 'pause', label: 'Pause playback' },
      { value: 'pause-and-mute', label: 'Pause and mute', also: 'mute' },
      { value: 'off', label: 'Leave it alone', also: 'leave it, nothing' },
    ],
    label: 'How quiet',
    detail: 'Pause and mute also silences games, calls and chimes. The volume comes back when you stop.',
    pane: 'sounds',
    agent: { id: 'sounds.howQuiet', names: 'how quiet|pause and mute' },
  }),
  reminderSound: toggle({
    starts: true,
    label: 'Sound with reminders',
    pane: 'sounds',
    row: 'folded',
    agent: { id: 'reminders.sound', names: 'reminder sound' },
  }),
};
