const expo = require('eslint-config-expo/flat');
const { defineConfig } = require('eslint/config');

// The rooms of src/, from top to bottom. A room imports only from those below it.
const ROOMS = [
  ...['screens', 'components', 'session', 'api', 'crypto', 'media', 'lib'],
  ...['platform', 'contract', 'art'],
];
const BELOW = {
  components: ['screens'],
  session: ['screens', 'components'],
  api: ['screens', 'components'],
  crypto: ['screens', 'components'],
  media: ['screens', 'components'],
  lib: ['screens', 'components'],
  platform: ROOMS.filter((room) => room !== 'platform' && room !== 'contract'),
  contract: ROOMS.filter((room) => room !== 'contract'),
  art: ROOMS.filter((room) => room !== 'art'),
};

const PHONE_ONLY = {
  name: 'react-native',
  importNames: [
    'Platform',
    'BackHandler',
    'AppState',
    'Keyboard',
    'Linking',
    'Share',
    'Vibration',
    'PermissionsAndroid',
    'Clipboard',
    'Alert',
    'Modal',
  ],
  message: 'Contacts with the phone or the browser live in src/platform.',
};
const NATIVE_PACKAGES = {
  regex:
    '^(expo-(?!linear-gradient|blur)|@react-native-async-storage|react-native-(webrtc|libsodium|incall-manager))',
  message: 'Native packages are imported in src/platform only.',
};

const OWN_MEMO = {
  name: 'react',
  importNames: ['memo'],
  message: 'lib/memo goes together with useEffectEvent.',
};

function restricted(patterns, paths = []) {
  return { 'no-restricted-imports': ['error', { patterns, paths: [...paths, OWN_MEMO] }] };
}

/** By alias or by a relative path. A `group` can't say it: there a "#" begins a comment. */
function outOf(rooms, message) {
  return { regex: `^(#|(\\.\\./)*\\.\\.(/src)?)/(${rooms.join('|')})(/|$)`, message };
}

const upward = (room) => outOf(BELOW[room], 'Imports go down only.');

module.exports = defineConfig([
  { ignores: ['dist*/**', 'android/**', 'data/**', 'test-results/**', 'assets/**'] },
  expo,
  {
    files: ['**/*.{ts,tsx}'],
    rules: {
      'import/no-cycle': ['error', { maxDepth: 8 }],
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      'react-hooks/exhaustive-deps': 'error',
      'no-console': ['error', { allow: ['warn', 'error'] }],
    },
  },
  { files: ['src/**/*.{ts,tsx}'], rules: restricted([NATIVE_PACKAGES], [PHONE_ONLY]) },
  ...ROOMS.filter((room) => room !== 'platform' && BELOW[room]).map((room) => ({
    files: [`src/${room}/**/*.{ts,tsx}`],
    rules: restricted([NATIVE_PACKAGES, upward(room)], [PHONE_ONLY]),
  })),
  { files: ['src/platform/**/*.{ts,tsx}'], rules: restricted([upward('platform')]) },
  {
    files: ['server/**/*.ts'],
    rules: {
      ...restricted([
        { group: ['react-native*', 'expo*'], message: 'The server runs in Node.' },
        outOf(['platform', 'components', 'screens'], 'The server runs in Node.'),
      ]),
      'no-console': 'off',
    },
  },
  { files: ['scripts/**', 'tests/**', '*.config.*'], rules: { 'no-console': 'off' } },
  // Fixtures of the app tests are handed on by a function called `use`.
  { files: ['tests/**'], rules: { 'react-hooks/rules-of-hooks': 'off', 'no-empty-pattern': 'off' } },
]);
