// The video page, which is only ever hidden: it draws the frames of a video, or encodes them.
const role = new URLSearchParams(location.search).get('role') ?? 'render';
Object.assign(globalThis, { __dvRole: role });
