// Switches for whole behaviours, read from the environment once, when the program starts.
import { flag } from '../../../shared/settings/flag.ts';

export const FLAGS = Object.freeze({
  /** The Windows tool family, and the installed apps in the agent's view of the screen. */
  winTools: flag('DORVANE_FF_WIN_TOOLS'),
  /** Refusing a tool call that was repeated with the same arguments too often. */
  retries: flag('DORVANE_FF_RETRIES'),
  /** Repairing stored shortcuts that could never fire. */
  hotkeyGuard: flag('DORVANE_FF_HOTKEY_GUARD'),
  /** The agent loop's progress limits, repeated-failure checks and self-correction. */
  progressLimits: flag('DORVANE_FF_PROGRESS_LIMITS'),
  /** A run's todo list. */
  todo: flag('DORVANE_FF_TODO'),
  /** Off forces no thinking, whatever `agentThinking` says. */
  thinking: flag('DORVANE_FF_THINKING'),
  /** Learning from finished attended runs. */
  learn: flag('DORVANE_FF_LEARN'),
  /** Steps addressed to a browser tab do not take the whole machine. */
  parallelTabs: flag('DORVANE_FF_PARALLEL_TABS'),
  /** Requests resolved by rules, with no model call. */
  resolver: flag('DORVANE_FF_RESOLVER'),
  /** The recogniser prompt built from the running transcript, and time-boxed attempts. */
  segmenting: flag('DORVANE_FF_SEGMENTING'),
  /** The run history goes to the model in compact form rather than as prose. */
  compactHistory: flag('DORVANE_FF_COMPACT_HISTORY'),
  /** Reading by chunk, searching inside a file, the file index. */
  fileTools: flag('DORVANE_FF_FILE_TOOLS'),
  /** Weekday choices, start and finish notices, requests saved as routines. */
  routines: flag('DORVANE_FF_ROUTINES'),
  /** Off treats every request as a multi-step task. */
  classifier: flag('DORVANE_FF_CLASSIFIER'),
  /** The start-up judge may put one question to the model. */
  judge: flag('DORVANE_FF_JUDGE'),
  /** Writing a plan before acting. */
  planner: flag('DORVANE_FF_PLANNER'),
  /** Fetching a hint when a run hits a limit. */
  heal: flag('DORVANE_FF_HEAL'),
  /** Looking up who did the same best, before doing as others did. */
  researchFirst: flag('DORVANE_FF_RESEARCH_FIRST'),
  /** Steps of one reply side by side. Nothing does that yet. */
  batching: flag('DORVANE_FF_BATCHING'),
  /** The notes store's bridge handlers. */
  notes: flag('DORVANE_FF_NOTES'),
  /** Off transcribes English only. */
  multilingual: flag('DORVANE_FF_MULTILINGUAL'),
  /** The reminder tick and its bridge handlers. */
  reminders: flag('DORVANE_FF_REMINDERS'),
  /** Adding and parsing facts on the memory page. */
  memoryPage: flag('DORVANE_FF_MEMORY_PAGE'),
  /** The memory import handlers. */
  memoryImport: flag('DORVANE_FF_MEMORY_IMPORT'),
  /** The spoken-maths pass. */
  maths: flag('DORVANE_FF_MATHS'),
  /** Emoji by spoken name; off uses the older pass. */
  emojiNames: flag('DORVANE_FF_EMOJI_NAMES'),
  /** Speaker, roster and Wrap repairs of meetings. */
  meetRepair: flag('DORVANE_FF_MEET_REPAIR'),
});
