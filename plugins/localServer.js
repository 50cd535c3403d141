const { withAndroidManifest, AndroidConfig } = require('expo/config-plugins');

/** Release builds refuse plain "http://" addresses, which is what a server in the own network has. */
module.exports = (config) =>
  withAndroidManifest(config, (it) => {
    const app = AndroidConfig.Manifest.getMainApplicationOrThrow(it.modResults);
    app.$['android:usesCleartextTraffic'] = 'true';
    return it;
  });
