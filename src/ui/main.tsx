// The entry of every window's page.
import { createRoot } from 'react-dom/client';
import './kit/styles/kit.css';
import { holdBarMessages } from './dictation/bar/state/bar-messages.ts';
import { AppRoot } from './shell/app-root.tsx';

if (location.hash === '#/pill') holdBarMessages();

const mountPoint = document.getElementById('root');
if (mountPoint) createRoot(mountPoint).render(<AppRoot />);
