const expo = require('eslint-config-expo/flat');
const { defineConfig } = require('eslint/config');

// The rooms of src/, from top to bottom, and what each may not import: a room imports only from those below it.
const CALLS = ['api', 'crypto', 'media', 'social', 'authClient', 'sessionStore', 'tokenStore'];
const VIEWS = ['screens', 'components'];
const ENGINES = [...VIEWS, 'session', 'lib', ...CALLS];
const ROOMS = [
  { files: 'src/components/**/*.{ts,tsx}', above: ['screens'] },
  { files: 'src/session/**/*.{ts,tsx}', above: VIEWS },
  // The folders of lib/ are engines above the calls; the files directly in it are the ground that all stand on.
  { files: 'src/lib/*/**/*.{ts,tsx}', above: [...VIEWS, 'session'] },
  ...['api', 'crypto', 'media'].map((room) => ({
    files: `src/${room}/**/*.{ts,tsx}`,
    above: [...VIEWS, 'session', 'lib/[^/]+/.+'],
  })),
  { files: 'src/lib/*.{ts,tsx}', above: [...VIEWS, 'session', 'lib/[^/]+/.+', ...CALLS], isGround: true },
  { files: 'src/platform/**/*.{ts,tsx}', above: [...ENGINES, 'art', 'shared'], isNative: true },
  { files: 'src/shared/**/*.{ts,tsx}', above: [...ENGINES, 'art', 'platform'] },
  { files: 'src/contract/**/*.{ts,tsx}', above: [...ENGINES, 'art', 'platform', 'shared'] },
  { files: 'src/art/**/*.{ts,tsx}', above: [...ENGINES, 'platform', 'shared', 'contract'] },
];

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

const ONE_ID = {
  regex: '/clientId$',
  message: 'All tries to send one thing carry one id: `useWriting` holds it.',
};

// Browsers and Node have these, the phone's engine doesn't have them all.
const NOT_ON_PHONES = ['toSorted', 'toReversed', 'toSpliced', 'with'].map((property) => ({
  property,
  message: "The phone's engine lacks it: copy the list and change the copy.",
}));

// Called after an `await` or in a `.then`, they close whatever is open by then.
const CLOSES = '/^on(Close|Back|Done)$/';
const CLOSE = `:matches(Identifier[name=${CLOSES}], CallExpression[callee.name=${CLOSES}], CallExpression[callee.property.name=${CLOSES}])`;
const LATE_CLOSE = {
  selector: [
    `:statement:has(AwaitExpression) ~ ExpressionStatement > ${CLOSE}`,
    `IfStatement:has(> .test AwaitExpression, > AwaitExpression.test) > ExpressionStatement > ${CLOSE}`,
    `CallExpression[callee.property.name=/^(then|finally)$/] > :matches(${CLOSE}, ArrowFunctionExpression > ${CLOSE})`,
  ].join(),
  message: 'The user may be elsewhere by now: ask `useAction`, `usePlace` or `useShown` first.',
};

const isName = (side) =>
  `:matches([${side}.property.name=username], [${side}.expression.property.name=username])`;
const BY_NAME = {
  selector: `BinaryExpression[operator=/^[!=]==?$/]${isName('left')}${isName('right')}`,
  message: 'A person is their user_id: names change hands. Where only a name is known, lib/person compares.',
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

const DOWN_ONLY = 'Imports go down only.';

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
  {
    files: ['src/**/*.{ts,tsx}'],
    ignores: ['**/*.test.{ts,tsx}'],
    rules: { 'no-restricted-properties': ['error', ...NOT_ON_PHONES] },
  },
  {
    files: ['src/**/*.{ts,tsx}', 'server/**/*.ts'],
    ignores: ['**/*.test.{ts,tsx}'],
    rules: { 'no-restricted-syntax': ['error', BY_NAME] },
  },
  {
    files: ['src/{screens,components}/**/*.{ts,tsx}'],
    ignores: ['**/*.test.{ts,tsx}'],
    rules: { 'no-restricted-syntax': ['error', BY_NAME, LATE_CLOSE] },
  },
  {
    // What the shell sends, nobody sends again by hand.
    files: ['src/screens/**/*.{ts,tsx}'],
    ignores: ['src/screens/shell/**'],
    rules: restricted([NATIVE_PACKAGES, ONE_ID], [PHONE_ONLY]),
  },
  ...ROOMS.map(({ files, above, isGround, isNative }) => ({
    files: [files],
    rules: restricted(
      [
        outOf(above, DOWN_ONLY),
        ...(isGround ? [{ regex: '^\\./[^/]+/', message: DOWN_ONLY }] : []),
        ...(isNative ? [] : [NATIVE_PACKAGES]),
      ],
      isNative ? [] : [PHONE_ONLY],
    ),
  })),
  {
    files: ['server/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: restricted([
      { group: ['react-native*', 'expo*'], message: 'The server runs in Node.' },
      {
        regex: '^(#|(\\.\\./)+src)/(?!contract|shared/)',
        message: 'What both ends need stands in src/shared.',
      },
    ]),
  },
  {
    // A failure that nobody catches ends the server for everybody.
    files: ['server/**/*.ts'],
    ignores: ['**/*.test.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: {
      '@typescript-eslint/no-floating-promises': ['error', { ignoreVoid: false }],
      '@typescript-eslint/no-misused-promises': 'error',
    },
  },
  { files: ['server/**', 'scripts/**', 'tests/**', '*.config.*'], rules: { 'no-console': 'off' } },
  { files: ['plugins/**'], languageOptions: { globals: { __dirname: 'readonly' } } },
  // Fixtures of the app tests are handed on by a function called `use`.
  { files: ['tests/**'], rules: { 'react-hooks/rules-of-hooks': 'off', 'no-empty-pattern': 'off' } },
]);
