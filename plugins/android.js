const { copyFileSync, mkdirSync, readdirSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withDangerousMod,
  withGradleProperties,
  withMainApplication,
} = require('expo/config-plugins');

/** Schemes of other apps that the client asks about before it offers to open them. */
const ASKED_SCHEMES = ['https', 'mailto', 'whatsapp'];
/** The caches of chats and feeds outgrow the 6 MB that the key-value store starts with. */
const STORE_MEGABYTES = '50';
const CALLS = join(__dirname, 'calls');
/** The comment in the native project that the call's package takes the place of. */
const PACKAGE_PLACE = '// add(MyReactNativePackage())';

module.exports = function withKivoAndroid(config) {
  return withCallService(withStoreSize(withManifest(config)));
};

function withManifest(config) {
  return withAndroidManifest(config, (item) => {
    const manifest = item.modResults.manifest;
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(item.modResults);
    // The server's address can be set, and one on the local network speaks plain http.
    application.$['android:usesCleartextTraffic'] = 'true';
    // The app is written in English, whatever the phone's language.
    application.$['android:supportsRtl'] = 'false';
    // It ends with the app when that is swiped away: nobody would see any more that the microphone is open.
    const service = {
      'android:name': '.CallService',
      'android:exported': 'false',
      'android:foregroundServiceType': 'microphone|camera',
      'android:stopWithTask': 'true',
    };
    const others = (application.service ?? []).filter(
      ({ $ }) => $['android:name'] !== service['android:name'],
    );
    application.service = [...others, { $: service }];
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
}

function withStoreSize(config) {
  return withGradleProperties(config, (item) => {
    const key = 'AsyncStorage_db_size_in_MB';
    item.modResults = item.modResults.filter((entry) => entry.type !== 'property' || entry.key !== key);
    item.modResults.push({ type: 'property', key, value: STORE_MEGABYTES });
    return item;
  });
}

/** The native part of calls that go on while other apps are in front. */
function withCallService(config) {
  config = withDangerousMod(config, [
    'android',
    (item) => {
      const folder = join(item.modRequest.platformProjectRoot, 'app/src/main/java/app/kivo');
      mkdirSync(folder, { recursive: true });
      for (const name of readdirSync(CALLS)) copyFileSync(join(CALLS, name), join(folder, name));
      return item;
    },
  ]);
  return withMainApplication(config, (item) => {
    const { contents } = item.modResults;
    if (contents.includes('add(CallPackage())')) return item;
    if (!contents.includes(PACKAGE_PLACE)) throw new Error('MainApplication has no place for CallPackage.');
    item.modResults.contents = contents.replace(PACKAGE_PLACE, 'add(CallPackage())');
    return item;
  });
}
