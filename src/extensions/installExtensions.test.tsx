import { expect, test } from 'vitest';
import { getExtensionsList } from '#/core/flags/ComposerFlags';
import { createLocalFlagsManager } from '#/core/flags/createLocalFlagsManager';
import { EXTENSIONS } from './installExtensions';

test('the default flags list exactly the installed extensions', () => {
  const listed = getExtensionsList(createLocalFlagsManager().getValues());
  expect(listed).toEqual(EXTENSIONS.map(([manifest]) => manifest.extensionName));
});
