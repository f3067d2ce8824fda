import { expect, test } from 'vitest';
import { ANALYTICS_EVENTS, ANDROID_APP_STORE, COPIES, ERRORS } from './AppConstants';

test('the tables are complete, including their misspelt names', () => {
  expect([COPIES, ERRORS, ANALYTICS_EVENTS].map((table) => Object.keys(table).length)).toEqual([61, 31, 94]);
  expect(ANALYTICS_EVENTS).toMatchObject({
    INITIALIZE_PAGE: 'initalize_page',
    CREATE_USERCOMPLETE: 'create_user_complete',
    SHARE_TO_APP: 'share_to_app',
  });
  expect(COPIES.SHARE_SUCCESSFULL_DOWNLOAD).toBe('DOWNLOAD SUCCESSFUL');
  expect(new URL(ANDROID_APP_STORE).searchParams.get('hl')).toBe('en_US');
});

test('strings that depend on a name', () => {
  const label = COPIES.MESH_GET_ATTACHMENT_COPY_FROM_KEY;
  expect(['gltf-zip', 'obj-zip', 'dense-ply', 'constructor'].map(label)).toEqual([
    'GLTF 3D Mesh',
    'OBJ 3D Mesh',
    'PLY Point Cloud',
    '',
  ]);
  expect(ERRORS.SIGNUP_ACCOUNT_EXISTS_SSO('Apple')).toBe('Existing Account. Please sign-in with Apple');
});
