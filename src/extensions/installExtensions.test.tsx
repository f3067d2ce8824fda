import { expect, test } from 'vitest';
import { getExtensionsList } from '#/core/flags/ComposerFlags';
import { createLocalFlagsManager } from '#/core/flags/createLocalFlagsManager';
import { getRegisteredExtensions } from '#/editor/manager/extensionRegistry';
import { installExtensions } from './installExtensions';

test('the default flags list exactly the installed extensions', () => {
  installExtensions();
  const listed = getExtensionsList(createLocalFlagsManager().getValues());
  // Other test files may have registered some of them earlier, which changes their order.
  expect(listed.toSorted()).toEqual(getRegisteredExtensions().toSorted());
});
