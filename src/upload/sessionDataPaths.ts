import { files } from '#/platform/files';

/** Holds one folder per capture that has not been uploaded yet. */
export const sessionDataPaths = { sessionDataDir: `${files.documents}/sessions/` };
