const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The server's data, whatever was built, and tests are no part of the app.
const root = __dirname.replace(/[^\w]/g, '\\$&');
config.resolver.blockList = [
  new RegExp(`^${root}[/\\\\](data|dist[\\w.-]*|test-results|android)[/\\\\].*`),
  /.*\.test\.tsx?$/,
];

// A module runs when one of its names is first used: the app starts without its later screens.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});

// Settings of a build stand in its modules, so modules of another build are no use.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_')),
);

// A page of the bundler calls the server that was started with the same KIVO_PORT. Built clients don't ask for it.
if (process.env.KIVO_PORT) process.env.EXPO_PUBLIC_KIVO_PORT = process.env.KIVO_PORT;

module.exports = config;
