const { withAndroidManifest } = require('expo/config-plugins');
const schemes = require('./schemes.json');

/** Expo config plugin. Since Android 11 an app only sees the packages that its manifest lists. */
module.exports = (config) =>
  withAndroidManifest(config, (mod) => {
    const { manifest } = mod.modResults;
    const packages = Object.keys(schemes).map((name) => ({ $: { 'android:name': name } }));
    manifest.queries = [{ ...manifest.queries?.[0], package: packages }];
    return mod;
  });
