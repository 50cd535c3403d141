const { AndroidConfig, withAndroidManifest, withGradleProperties } = require('expo/config-plugins');

/** Schemes of other apps that the client asks about before it offers to open them. */
const ASKED_SCHEMES = ['https', 'mailto', 'whatsapp'];
/** The caches of chats and feeds outgrow the 6 MB that the key-value store starts with. */
const STORE_MEGABYTES = '50';

module.exports = function withKivoAndroid(config) {
  config = withAndroidManifest(config, (item) => {
    const manifest = item.modResults.manifest;
    // The server's address can be set, and one on the local network speaks plain http.
    AndroidConfig.Manifest.getMainApplicationOrThrow(item.modResults).$['android:usesCleartextTraffic'] =
      'true';
    manifest.queries = [
      {
        intent: ASKED_SCHEMES.map((scheme) => ({
          action: [{ $: { 'android:name': 'android.intent.action.VIEW' } }],
          data: [{ $: { 'android:scheme': scheme } }],
        })),
      },
    ];
    return item;
  });
  return withGradleProperties(config, (item) => {
    const key = 'AsyncStorage_db_size_in_MB';
    item.modResults = item.modResults.filter((entry) => entry.type !== 'property' || entry.key !== key);
    item.modResults.push({ type: 'property', key, value: STORE_MEGABYTES });
    return item;
  });
};
