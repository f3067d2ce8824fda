const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The service, the tests and the build's own output are never part of a bundle.
const root = __dirname.replace(/[/\\^$*+?.()|[\]{}]/g, '\\$&');
config.resolver.blockList = [
  new RegExp(`^${root}[/\\\\](\\.build|\\.data|service|tools|e2e|bench)[/\\\\]`),
  /\.test\.tsx?$/,
  // In development, these files would otherwise override the environment, even where `EXPO_NO_DOTENV` is set.
  /[/\\]\.env[^/\\]*$/,
].concat(config.resolver.blockList ?? []);

// The client of the room service brings a WebSocket library for Node.js. Bundles have the platform's own.
config.resolver.resolveRequest = (context, name, platform) =>
  name === 'ws' ? { type: 'empty' } : context.resolveRequest(context, name, platform);

// The bundler writes the settings of a build into the files it keeps. A build with others must not take those.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = `${config.cacheVersion}${JSON.stringify(settings.sort())}`;

module.exports = config;
