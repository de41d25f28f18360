// Every tool that works in the person's own browser.
import type { Tool } from '../../../agent/tools/tool.ts';
import { attachTools } from './attach-tools.ts';
import { formTools } from './form-tools.ts';
import { lookingTools } from './looking-tools.ts';
import { pointerTools } from './pointer-tools.ts';
import { signInTools } from './sign-in-tools.ts';
import { tabTools } from './tab-tools.ts';
import { textTools } from './text-tools.ts';

export const browserTools: readonly Tool[] = [
  ...tabTools,
  ...textTools,
  ...lookingTools,
  ...pointerTools,
  ...formTools,
  ...attachTools,
  ...signInTools,
];
