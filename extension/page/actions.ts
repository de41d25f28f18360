// Everything that the worker can ask of one frame. Each action is synchronous: a tab in the background has its
// timers slowed down, so all waiting is done in the worker.
import { find, fitFor, type Target } from './elements/controls.ts';
import { clearMarks, describe, drawMarks } from './reading/describe.ts';
import { attach, attachedFiles, fitForFiles } from './acting/files.ts';
import {
  chatClearTools,
  chatHolds,
  chatPressCopy,
  chatPressEnter,
  chatPressSend,
  chatProbe,
  chatRead,
  chatShowEnd,
  chatStop,
  chatTools,
  chatTurns,
  chatWrite,
} from './assistants/chat.ts';
import { fillField, leaveField, pickOption } from './acting/form-filling.ts';
import { readForm } from './reading/form-reading.ts';
import { click, frameCorner, frameSight, hover, place, windowGeometry } from './acting/pointing.ts';
import { pressed } from './acting/pressed.ts';
import { chatRows, openChatRow, searchChats } from './chats/chat-list.ts';
import { chatScreen, scrollChat } from './chats/conversation.ts';
import { feedItems, unfoldPosts } from './chats/feed.ts';
import { appConfirm, appOperation, appState } from './apps/apps.ts';
import { meetRoster, meetState } from './meet/call.ts';
import { meetCaptions } from './meet/captions.ts';
import {
  meetChatIsOpen,
  meetMessageIsSent,
  meetSendMessage,
  meetToggleChat,
  meetWriteMessage,
} from './meet/chat.ts';
import { highestRef } from './elements/refs.ts';
import { bringIntoView, scroll, scrollPosition, scrollTo } from './acting/scrolling.ts';
import { isShazam, shazamListen, shazamReading } from './shazam-page.ts';
import { links, readFrom, shows, unfoldSections } from './reading/text.ts';
import { morePages } from './reading/more-pages.ts';
import { pressKeys, type } from './acting/typing.ts';

/** Smaller frames are trackers and helpers, not something that the person sees. */
const MIN_FRAME_PX = 10;

/** This frame's number among its parent's frames, and so on up: a parent of another site tells no more. */
function pathFromTop(frame: Window = window): number[] {
  const { parent } = frame;
  if (parent === frame) return [];
  const siblings = Array.from({ length: parent.length }, (_, index) => parent[index]);
  return [...pathFromTop(parent), siblings.indexOf(frame)];
}

function survey() {
  return {
    label: location.host || 'part of this page',
    path: pathFromTop(),
    isShown: window === top || Math.min(innerWidth, innerHeight) >= MIN_FRAME_PX,
    hasFocus:
      !(document.activeElement instanceof HTMLIFrameElement) && document.activeElement !== document.body,
    highestRef: highestRef(),
  };
}

function reveal(target: Target) {
  bringIntoView(find(target));
  return scrollPosition();
}

function goBack(): boolean {
  history.back();
  return history.length > 1;
}

export const PAGE_ACTIONS = {
  survey,
  fitFor,
  describe,
  drawMarks,
  clearMarks,
  readFrom,
  shows,
  links,
  morePages,
  unfoldSections,
  scroll,
  scrollTo,
  scrollPosition,
  reveal,
  goBack,
  place,
  frameCorner,
  frameSight,
  windowGeometry,
  click,
  hover,
  pressed,
  type,
  pressKeys,
  fitForFiles,
  attach,
  attachedFiles,
  readForm,
  fillField,
  pickOption,
  leaveField,
  chatRows,
  openChatRow,
  searchChats,
  chatScreen,
  scrollChat,
  feedItems,
  unfoldPosts,
  appState,
  appOperation,
  appConfirm,
  chatProbe,
  chatClearTools,
  chatTools,
  chatWrite,
  chatHolds,
  chatPressSend,
  chatPressEnter,
  chatTurns,
  chatRead,
  chatShowEnd,
  chatStop,
  chatPressCopy,
  meetState,
  meetRoster,
  meetCaptions,
  meetChatIsOpen,
  meetToggleChat,
  meetWriteMessage,
  meetSendMessage,
  meetMessageIsSent,
  isShazam,
  shazamListen,
  shazamReading,
};

export type PageActions = typeof PAGE_ACTIONS;

export interface PageAnswer<Value = unknown> {
  value: Value;
  error?: string;
  highestRef: number;
}

declare global {
  /** In the extension's own world of a frame, which the page's scripts cannot see. */
  var dorvanePage:
    | ((action: keyof PageActions, argument: never, refFloor: number) => Partial<PageAnswer>)
    | undefined;
}
