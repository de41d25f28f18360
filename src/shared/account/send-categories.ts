// The privacy page's account of what leaves the computer, one kind of data a row.

/** One whose address is this computer is "here". */
type Provider = 'elsewhere' | 'here' | 'none';

export interface PrivacyFacts {
  signedIn: boolean;
  agreed: boolean;
  datasetOptIn: boolean;
  transcription: string;
  speech: Provider;
  language: Provider;
  wakeWord: boolean;
  /** Other than Telegram, which has a row of its own, and Obsidian, which is a folder on this computer. */
  connectedServices: number;
  toolServers: boolean;
  telegramLinked: boolean;
  /** One is installed, as far as is known. */
  codingAgent: boolean;
  /** An assistant outside the program may ask for what is the user's. */
  assistants: boolean;
  /** The server answers while this computer is off. */
  awayAnswers: boolean;
  songLookups: boolean;
  improvement: boolean;
  /** A Dorvane service stands behind this copy. */
  hosted: boolean;
}

export interface SendCategory {
  id: string;
  label: string;
  detail: string;
  when: 'default' | 'use' | 'optin' | 'never';
  /** Whether this kind of data is sent, as soon as there is a connection. */
  active: boolean;
  /** It is sent to a provider that answers on this computer. Whether that passes it on is not known here. */
  toProgramHere: boolean;
}

type Row = Omit<SendCategory, 'active' | 'toProgramHere'> & {
  /** Who gets it, where that is one of these. */
  to?: 'speech' | 'language' | 'service';
  isOn(facts: PrivacyFacts): boolean;
};

const agreed = (facts: PrivacyFacts) => facts.signedIn && facts.agreed;
const hearsElsewhere = (facts: PrivacyFacts) => agreed(facts) && facts.transcription !== 'local';

const CATEGORIES: readonly Row[] = [
  {
    id: 'voice',
    label: 'Your voice, to be turned into text',
    detail:
      'Recordings of dictations and spoken requests go to the speech provider, with words that help to spell them, unless you keep your voice on this computer.',
    when: 'default',
    to: 'speech',
    isOn: hearsElsewhere,
  },
  {
    id: 'recordings',
    label: 'Meetings and videos, to be written down',
    detail:
      'Their sound goes to the speech provider, even if you keep your voice on this computer. So do voice notes from Telegram, and what is heard during “Learn my job”.',
    when: 'use',
    to: 'speech',
    isOn: agreed,
  },
  {
    id: 'wake-word',
    label: 'Listening for “Hey Dorvane”',
    detail:
      'The listening is done on this computer. A few seconds that sound like those words are then turned into text as a dictation is, to make sure.',
    when: 'default',
    to: 'speech',
    isOn: (facts) => facts.wakeWord && hearsElsewhere(facts),
  },
  {
    id: 'cleanup',
    label: 'Dictated text, to be cleaned up or carried out',
    detail:
      'What is cleaned up goes to the language model, with what helps to spell it. So does what sounds like a command, with the names of the program and of the window in front.',
    when: 'default',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'selection',
    label: 'Text that you select to have it changed',
    detail:
      "It goes to the language model, with what you say about it. With a request for code go the names of your project's files.",
    when: 'use',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'dictionary',
    label: 'The words in your dictionary',
    detail: 'The language model is asked whether they are names, and how they are spelled.',
    when: 'default',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'day',
    label: 'Your day in numbers',
    detail:
      'For the card on Home, the language model gets how much you dictated and had done the day before, and in which programs.',
    when: 'default',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'agent',
    label: 'What you ask the agent, or on the Ask page',
    detail:
      'Your request goes to the language model, with what is read for it (pages, files, screenshots, notes, memories), your earlier requests, and examples of how you write.',
    when: 'use',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'meetings',
    label: 'Meetings, to be summed up',
    detail: 'What was said goes to the language model, with your notes on it.',
    when: 'use',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'research',
    label: 'What the agent looks up',
    detail:
      'Its questions go to Google or DuckDuckGo. It may also look up there how a task of yours is done, before it starts. The sounds and music that it looks for go to Openverse.',
    when: 'use',
    isOn: (facts) => agreed(facts) && facts.language !== 'none',
  },
  {
    id: 'shown-job',
    label: 'A job that you show it',
    detail:
      'After “Learn my job”, the items that you leave ticked go to the language model, screenshots among them.',
    when: 'use',
    to: 'language',
    isOn: agreed,
  },
  {
    id: 'coding',
    label: 'Coding jobs',
    detail:
      'A coding agent on this computer sends what it is handed, and what it reads of your project, to its own model.',
    when: 'use',
    isOn: (facts) => agreed(facts) && facts.language !== 'none' && facts.codingAgent,
  },
  {
    id: 'skills',
    label: 'Skills that you add',
    detail:
      'They are sent for review, to be added for everyone. Where no online service is set up, they stay on this computer.',
    when: 'use',
    to: 'service',
    isOn: agreed,
  },
  {
    id: 'usage',
    label: 'Usage counts and errors',
    detail:
      'Which features ran and how they ended. Where no online service is set up, they stay on this computer.',
    when: 'default',
    to: 'service',
    isOn: agreed,
  },
  {
    id: 'improvement',
    label: 'Anonymous improvement data',
    detail:
      'Counts and timings without your words. Where no online service is set up, they stay on this computer.',
    when: 'default',
    to: 'service',
    isOn: (facts) => agreed(facts) && facts.improvement,
  },
  {
    id: 'dataset',
    label: 'Recordings and corrections for the speech dataset',
    detail: 'Samples of your voice with the text you corrected, to improve recognition.',
    when: 'optin',
    to: 'service',
    isOn: (facts) => agreed(facts) && facts.datasetOptIn,
  },
  {
    id: 'services',
    label: 'Requests to services you connected',
    detail: 'What the agent reads from or writes to each of them.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.connectedServices > 0,
  },
  {
    id: 'tool-servers',
    label: 'Requests to tool servers you added',
    detail: 'What the agent passes to their tools.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.toolServers,
  },
  {
    id: 'telegram',
    label: 'Telegram messages',
    detail: 'What you send the agent from Telegram, and its replies.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.telegramLinked,
  },
  {
    id: 'assistants',
    label: 'What outside assistants look up',
    detail:
      'An assistant that you gave access, such as Claude, gets the pieces of your dictations, notes and memory that it searches for, and passes them to its own model.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.assistants,
  },
  {
    id: 'away',
    label: 'What your bot may know while this computer is off',
    detail:
      'A copy of your confirmed memory, but nothing sensitive, of your notes and of your recent Ask chats stays on your Dorvane server until you switch this off.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.awayAnswers,
  },
  {
    id: 'songs',
    label: 'Song look-ups',
    detail:
      'When you ask what is playing, a fingerprint of the sound goes to Shazam, or Shazam listens on its web site. A few words of the song may be searched on the web.',
    when: 'use',
    isOn: (facts) => facts.songLookups,
  },
  {
    id: 'books',
    label: 'Searches for free books',
    detail:
      'When you search for a free book in Read aloud, the words of your search go to an index of Project Gutenberg. The book that you choose comes from there.',
    when: 'use',
    isOn: () => true,
  },
  {
    id: 'wallet',
    label: 'Passwords and cards in your wallet',
    detail: 'They stay encrypted on this computer. No model sees them.',
    when: 'never',
    isOn: () => false,
  },
];

export function sendCategories(facts: PrivacyFacts): SendCategory[] {
  const { speech, language, hosted } = facts;
  const receivers: Record<NonNullable<Row['to']>, Provider> = {
    speech,
    language,
    service: hosted ? 'elsewhere' : 'here',
  };
  return CATEGORIES.map(({ isOn, to, ...row }) => {
    const receiver = to ? receivers[to] : 'elsewhere';
    // The local API is a part of this program, and ends there.
    if (to === 'service' && receiver === 'here')
      return { ...row, when: 'never', active: false, toProgramHere: false };
    const active = receiver !== 'none' && isOn(facts);
    return { ...row, active, toProgramHere: active && receiver === 'here' };
  });
}
