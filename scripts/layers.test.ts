import { expect, test } from 'vitest';
import { importViolation } from './layers.mjs';

test.each([
  ['src/runtime/index.ts', '../ui/appKit/Text'],
  ['src/runtime/scene/Scene.ts', '#/ui/appKit/Text'],
  ['src/upload/Tile.tsx', '../capture/Scan'],
  ['src/capture/Scan.ts', '../upload/UploadManager'],
  ['src/profiles/Row.tsx', '#/capture/SpaceLogScreenComponent'],
  ['src/players/Player.tsx', '#/extensions/notes/Notes'],
  ['src/editor/Composer.ts', '#/runtime/scene/Scene'],
  ['src/viewer/Page.tsx', '#/accounts/session/SessionManager'],
  ['src/data/types.ts', '../../service/errors'],
  ['tools/places/make.ts', '../../e2e/app'],
])('%s must not import %s', (file, specifier) => expect(importViolation(file, specifier)).toBeDefined());

test.each([
  ['src/editor/manager/Manager.ts', '../ui/Picker'],
  ['src/capture/Scan.ts', '#/upload/UploadManager'],
  ['src/root/mainNavigator.tsx', '#/capture/SpaceLogScreenComponent'],
  ['src/viewer/Page.tsx', '#/extensions/installExtensions'],
  ['src/core/flags/Flags.ts', '#/runtime/logging/log'],
])('%s may import %s', (file, specifier) => expect(importViolation(file, specifier)).toBeUndefined());
