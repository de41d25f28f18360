// The video page, which is only ever hidden: it draws the frames of a video, encodes them, or looks into a recording.
import { startEncodeRole } from './encode/encode-role.ts';
import { readRole } from './reading/read-role.ts';
import { renderRole } from './render-role.ts';
import { footageSource } from './sources/footage.ts';
import { graphicSource } from './sources/graphic.ts';
import { registerFrameSource } from './sources/registry.ts';
import { storyboardSource } from './sources/storyboard.ts';
import { testCard } from './sources/test-card.ts';

registerFrameSource('storyboard', storyboardSource);
registerFrameSource('footage', footageSource);
registerFrameSource('graphic', graphicSource);
registerFrameSource('testcard', testCard);

const role = new URLSearchParams(location.search).get('role') ?? 'render';
Object.assign(globalThis, { __dvRole: role });
if (role === 'encode') startEncodeRole();
else if (role === 'read') Object.assign(globalThis, { __dvRead: readRole });
else Object.assign(globalThis, { __dvRender: renderRole });
