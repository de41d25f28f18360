// Settings > Voice & languages: how the agent speaks, and how documents are read aloud.
import { amount, choice, toggle } from '../setting.ts';

const NOT_A_MEASURE = '(?! (?:speed|volume|loudness))';

export const VOICE_RECORDS = {
  agentVoice: toggle({
    starts: true,
    label: 'Speak out loud',
    detail: "The agent says what it's doing and reads out the result.",
    pane: 'voice-and-languages',
    tells: 'agentVoice',
    agent: {
      id: 'agent.voice',
      names: [
        'speak(?:s|ing)? (?:(?:out )?aloud|out loud)|talks? back|mute yourself|stop talking|work silently',
        `agents? voice${NOT_A_MEASURE}`,
        `(?:your|its|the agents?) (?:voice|talking|speaking)${NOT_A_MEASURE}`,
      ].join('|'),
    },
  }),
  agentVoiceSpeed: amount({
    starts: 1,
    min: 0.5,
    max: 2,
    step: 0.05,
    unit: '×',
    label: 'How fast it talks',
    detail: 'Takes effect mid-sentence.',
    pane: 'voice-and-languages',
    tells: 'speechRate',
    agent: {
      id: 'agent.voiceSpeed',
      names: 'voice speed|talks? (?:faster|slower)|speaking speed|how fast it talks',
    },
  }),
  agentVoiceVolume: amount({
    starts: 1,
    min: 0.2,
    max: 2,
    step: 0.05,
    unit: '×',
    label: 'How loud it talks',
    detail: '1× matches the rest of your computer.',
    pane: 'voice-and-languages',
    tells: 'speechVolume',
    agent: {
      id: 'agent.voiceVolume',
      names: 'voice (?:volume|loudness)|talks? (?:louder|quieter)|how loud it talks',
    },
  }),
  agentVoiceDetail: choice({
    starts: 'full',
    options: [
      { value: 'full', label: 'The whole answer', also: 'all, everything, whole' },
      { value: 'brief', label: 'Just the headline', also: 'short, headline, first line' },
    ],
    label: 'How much it reads out',
    detail: 'The card always keeps the full text.',
    pane: 'voice-and-languages',
    agent: {
      id: 'agent.voiceDetail',
      names: String.raw`reads? (?:aloud|out)\b.*\b(?:all|everything|headline|brief|whole)|how much (?:it )?reads?`,
    },
  }),
  readOnOpen: toggle({
    starts: true,
    label: 'Start reading as soon as something opens',
    detail: 'Off, the reader waits until you press play.',
    pane: 'voice-and-languages',
  }),
  readAutoScroll: toggle({
    starts: true,
    label: 'Follow the voice down the page',
    detail: 'Keeps the sentence being read in view. Never while paused.',
    pane: 'voice-and-languages',
  }),
  readFollowPages: toggle({
    starts: true,
    label: 'Turn the page with the reading',
    detail: 'Off, the voice carries on and the page stays where you put it.',
    pane: 'voice-and-languages',
  }),
};
