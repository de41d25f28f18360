// The entry of every window's page.
import { createRoot } from 'react-dom/client';
import './kit/styles/kit.css';
import { AppRoot } from './shell/app-root.tsx';

const mountPoint = document.getElementById('root');
if (mountPoint) createRoot(mountPoint).render(<AppRoot />);
