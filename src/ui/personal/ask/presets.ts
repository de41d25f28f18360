// Ready-made questions. The words in braces are blanks that the user fills in.
import { phrase } from '../../kit/language/phrase.ts';

export interface Preset {
  id: string;
  label: string;
  prompt: string;
}

const askPresets: readonly Preset[] = [
  {
    id: 'about-me',
    label: phrase('What do you know about me?'),
    prompt: phrase('What do you know about me — my work, my projects and what I prefer?'),
  },
  {
    id: 'dictated-today',
    label: phrase('What did I dictate today?'),
    prompt: phrase('What did I dictate today, and into which apps?'),
  },
  {
    id: 'dorvane-week',
    label: phrase('What did Dorvane do for me?'),
    prompt: phrase('What did Dorvane do for me this week, and what did it make?'),
  },
  {
    id: 'catch-up',
    label: phrase('Catch me up on this week'),
    prompt: phrase(
      'Catch me up on this week: my meetings, what was decided, important emails, and anything I need to do.',
    ),
  },
  {
    id: 'promised-today',
    label: phrase("What did I tell people I'd do today?"),
    prompt: phrase("What did I tell people I'd do today?"),
  },
  {
    id: 'todos-week',
    label: phrase('My todos this week'),
    prompt: phrase(
      'List everything I took on in my meetings this week, who I promised it to, and when it is due.',
    ),
  },
  {
    id: 'decided-week',
    label: phrase('What was decided this week?'),
    prompt: phrase('What was decided in my meetings this week?'),
  },
  {
    id: 'prepare',
    label: phrase('Prepare me for a call'),
    prompt: phrase(
      'Prepare me for my next call with {person}: what we last talked about, what I promised, and what is still open.',
    ),
  },
  {
    id: 'said-about',
    label: phrase('What did someone say about…'),
    prompt: phrase('What did {person} say about {topic}?'),
  },
  {
    id: 'view-over-time',
    label: phrase("How has someone's view changed?"),
    prompt: phrase("What is {person}'s opinion on {topic}, and how has it changed over time?"),
  },
];

const STARTERS = ['about-me', 'catch-up', 'promised-today'];

/** Those that the empty Ask page offers. */
export const askStarters = askPresets.filter(({ id }) => STARTERS.includes(id));

/** For the questions about one meeting. */
export const meetingAskPresets: readonly Preset[] = [
  {
    id: 'todos',
    label: phrase('List recent todos'),
    prompt: phrase('List the todos from this meeting: what, who owns it, and by when if that was said.'),
  },
  {
    id: 'email',
    label: phrase('Write follow-up email'),
    prompt: phrase(
      'Write the follow-up email I should send after this meeting, to the people in it: what we decided, who is doing what, and what is still open. Plain and short.',
    ),
  },
  {
    id: 'missed',
    label: phrase('What did I miss?'),
    prompt: phrase(
      'I missed this meeting. What happened, what was decided, and is there anything I need to do?',
    ),
  },
  {
    id: 'arabic',
    label: phrase('Summarise in Arabic'),
    prompt: 'لخّص هذا الاجتماع بالعربية: ما تمّت مناقشته، وما تقرّر، ومن سيفعل ماذا.',
  },
  {
    id: 'english',
    label: phrase('Summarise in English'),
    prompt: phrase(
      'Summarise this meeting in English: what was discussed, what was decided, and who is doing what.',
    ),
  },
];

export const studyPresets: readonly Preset[] = [
  {
    id: 'study-start',
    label: phrase('Teach me something new'),
    prompt: phrase('Teach me {topic} from where I am now, one step at a time'),
  },
  {
    id: 'study-quiz',
    label: phrase('Quiz me'),
    prompt: phrase('Quiz me on {topic}, one question at a time, and tell me what I got wrong'),
  },
  {
    id: 'study-plan',
    label: phrase('Make me a study plan'),
    prompt: phrase('Make me a 2-week study plan for {topic} that fits my days'),
  },
];

const SLOT_LABELS = new Map([
  ['person', phrase('name')],
  ['topic', phrase('topic')],
]);

/** In English. */
export function slotLabel(slot: string): string {
  return SLOT_LABELS.get(slot) ?? slot.replaceAll('_', ' ');
}
