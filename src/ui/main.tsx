// The entry of every window's page.
import { createRoot } from 'react-dom/client';
import './kit/styles/kit.css';
import { holdListenMessages } from './agent/card/voice/listen-messages.ts';
import { holdBarMessages } from './dictation/bar/state/bar-messages.ts';
import { VIEWS } from './app/views.ts';
import { holdRecorderRequests } from './personal/meetings/recorder/recorder-requests.ts';
import { AppRoot } from './shell/app-root.tsx';
import { viewTables } from './shell/views.ts';
import { holdSongCircles, holdSongRequests } from './studio/song/song-messages.ts';

if (location.hash === '#/pill') holdBarMessages();
if (location.hash === '#/notch') holdListenMessages();
if (location.hash === '#/recorder') holdRecorderRequests();
if (location.hash === '#/song-listen') holdSongRequests();
if (location.hash === '#/song-circle') holdSongCircles();

viewTables.fill(VIEWS);

const mountPoint = document.getElementById('root');
if (mountPoint) createRoot(mountPoint).render(<AppRoot />);
