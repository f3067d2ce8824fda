import { registerLazyExtension } from '#/editor/manager/extensionRegistry';

// The editor loads it when the flag `editorExtensions` names it.
registerLazyExtension('demo', async () => (await import('./DemoManifest')).DemoManifest);
