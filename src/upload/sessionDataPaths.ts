import { files } from '#/platform/files';

/** Where captures lie that wait for their upload, each in a folder of its own. */
export const sessionDataPaths = { sessionDataDir: `${files.documents}/sessions/` };
