// Every feature, one line each. `register` installs handlers and fills slots; it starts nothing.
import { registerHotkeys } from '../hotkeys/register.ts';
import { registerAccount } from '../core/account/register.ts';
import { registerStorage } from '../core/store/register.ts';
import { registerTelemetry } from '../core/telemetry/register.ts';
import { registerGrow } from '../grow/register.ts';
import { registerFeedback } from '../feedback/register.ts';
import { registerAgentStore } from '../agent/store/register.ts';
import { registerAgentTools } from '../agent/tools/register.ts';
import { registerLongTasks } from '../agent/tasks/register.ts';
import { registerRoutines } from '../agent/routines/register.ts';
import { registerAgentRuns } from '../agent/runs/register.ts';
import { registerJobs } from '../agent/jobs/register.ts';
import { registerBrowser } from '../browser/register.ts';
import { registerCommands } from '../commands/register.ts';
import { registerAgentVoice } from '../agent/voice/register.ts';
import { registerWakeWord } from '../wake/register.ts';
import { registerDesktop } from '../desktop/register.ts';
import { registerFiles } from '../files/register.ts';
import { registerCredentials } from '../credentials/register.ts';
import { registerDelivery } from '../delivery/register.ts';
import { registerDictation } from '../dictation/register.ts';
import { registerLexicon } from '../lexicon/register.ts';
import { registerOverlay } from '../overlay/register.ts';
import { registerPanels } from '../panels/register.ts';
import { registerQuillet } from '../quillet/register.ts';
import { registerSettings } from '../settings/register.ts';
import { registerTranscription } from '../transcription/register.ts';
import { registerUpdates } from '../updates/register.ts';

export const REGISTRATIONS: readonly (() => void)[] = [
  // One per line.
  registerStorage,
  registerTelemetry,
  registerSettings,
  registerUpdates,
  registerAccount,
  registerFeedback,
  registerGrow,
  registerPanels,
  registerDelivery,
  registerLexicon,
  registerTranscription,
  registerDictation,
  registerHotkeys,
  registerCommands,
  registerQuillet,
  registerFiles,
  registerCredentials,
  registerAgentTools,
  registerAgentRuns,
  registerLongTasks,
  registerRoutines,
  registerJobs,
  registerAgentVoice,
  registerWakeWord,
  registerDesktop,
  registerOverlay,
  registerBrowser,
  registerAgentStore,
];
