// Every feature, one line each. `register` installs handlers and fills slots; it starts nothing.
import { registerHotkeys } from '../shell/hotkeys/register.ts';
import { registerAccount } from '../core/account/register.ts';
import { registerStorage } from '../core/store/register.ts';
import { registerTelemetry } from '../core/telemetry/register.ts';
import { registerGrow } from '../assistant/grow/register.ts';
import { registerFeedback } from '../shell/feedback/register.ts';
import { registerAgentStore } from '../agent/store/register.ts';
import { registerAgentTools } from '../agent/tools/register.ts';
import { registerMemory } from '../agent/memory/register.ts';
import { registerLongTasks } from '../work/tasks/register.ts';
import { registerRoutines } from '../work/routines/register.ts';
import { registerAgentRuns } from '../agent/runs/register.ts';
import { registerJobs } from '../work/jobs/register.ts';
import { registerBrowser } from '../abilities/browser/register.ts';
import { registerMcp } from '../abilities/mcp/register.ts';
import { registerBackground } from '../abilities/background/register.ts';
import { registerConnections } from '../abilities/connections/register.ts';
import { registerServices } from '../abilities/services/register.ts';
import { registerLearn } from '../assistant/learn/register.ts';
import { registerOwnSettings } from '../assistant/own-settings/register.ts';
import { registerCommands } from '../assistant/commands/register.ts';
import { registerAgentVoice } from '../assistant/agent-voice/register.ts';
import { registerTeam } from '../assistant/team/register.ts';
import { registerTelegram } from '../assistant/telegram/register.ts';
import { registerWakeWord } from '../speech/wake/register.ts';
import { registerDesktop } from '../abilities/desktop/register.ts';
import { registerFiles } from '../abilities/files/register.ts';
import { registerCredentials } from '../abilities/credentials/register.ts';
import { registerDelivery } from '../shell/delivery/register.ts';
import { registerDictation } from '../dictation/register.ts';
import { registerLexicon } from '../language/lexicon/register.ts';
import { registerOverlay } from '../abilities/overlay/register.ts';
import { registerPanels } from '../shell/panels/register.ts';
import { registerQuillet } from '../dictation/quillet/register.ts';
import { registerSettings } from '../shell/settings/register.ts';
import { registerTranscription } from '../speech/transcription/register.ts';
import { registerSpeech } from '../speech/synthesis/register.ts';
import { registerReader } from '../personal/reader/register.ts';
import { registerUpdates } from '../shell/updates/register.ts';
import { registerSkills } from '../abilities/skills/register.ts';
import { registerResearch } from '../abilities/research/register.ts';
import { registerCoding } from '../abilities/coding/register.ts';
import { registerFolders } from '../abilities/folders/register.ts';
import { registerWriting } from '../abilities/writing/register.ts';
import { registerOffice } from '../abilities/office/register.ts';
import { registerNotes } from '../personal/notes/register.ts';
import { registerGoogleDocs } from '../personal/gdocs/register.ts';
import { registerMeetings } from '../personal/meetings/register.ts';
import { registerIndex } from '../personal/index/register.ts';
import { registerAsk } from '../personal/ask/register.ts';
import { registerStyle } from '../personal/style/register.ts';
import { registerMusic } from '../studio/music/register.ts';
import { registerVideo } from '../studio/video/register.ts';
import { registerMedia } from '../studio/media/register.ts';
import { registerFootage } from '../studio/footage/register.ts';
import { registerHandOff } from '../studio/handoff/register.ts';
import { registerVideoProjects } from '../studio/video-projects/register.ts';
import { registerSound } from '../studio/sound/register.ts';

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
  registerSpeech,
  registerDictation,
  registerHotkeys,
  registerCommands,
  registerQuillet,
  registerFiles,
  registerCredentials,
  registerAgentTools,
  registerAgentRuns,
  registerMemory,
  registerLongTasks,
  registerRoutines,
  registerJobs,
  registerAgentVoice,
  registerTelegram,
  registerTeam,
  registerWakeWord,
  registerDesktop,
  registerOverlay,
  registerBrowser,
  registerMcp,
  registerBackground,
  registerConnections,
  registerServices,
  registerSkills,
  registerResearch,
  registerCoding,
  registerWriting,
  registerOffice,
  registerFolders,
  registerAgentStore,
  registerNotes,
  registerMeetings,
  registerReader,
  registerGoogleDocs,
  registerIndex,
  registerAsk,
  registerStyle,
  registerMusic,
  registerVideo,
  registerMedia,
  registerVideoProjects,
  registerFootage,
  registerHandOff,
  registerSound,
  registerLearn,
  registerOwnSettings,
];
