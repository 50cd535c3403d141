const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// Sources of the server, its database and tests are no part of the app.
config.resolver.blockList = [/[/\\](data|dist|test-results)[/\\].*/, /.*\.test\.tsx?$/];

module.exports = config;
