import type { ConfigContext } from 'expo/config';
import { expect, test } from 'vitest';
import getConfig from '../app.config';
import app from '../app.json';

test('the settings of the service extend those of app.json', () => {
  const { ios, android } = getConfig({ config: app.expo } as unknown as ConfigContext);
  expect(ios.infoPlist).toMatchObject(app.expo.ios.infoPlist);
  expect(android.intentFilters[0]?.data.map(({ pathPrefix }) => pathPrefix)).toContain('/earlyaccess');
});
