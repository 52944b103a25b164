import { fileURLToPath } from 'node:url'
import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import { createNodeResolver, importX } from 'eslint-plugin-import-x'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import oldEngines from './scripts/old-engines/lint.js'

/** The layers, from the lowest to the highest. Each may import itself and lower ones. */
const layers = [
  ['core/pure'],
  ['core/state'],
  ['ui/messages'],
  ['core/router'],
  ['device'],
  ['server'],
  ['ui/kit', 'ui/weighing'],
  ['ui/popups', 'ui/rows'],
  ['bill-common'],
  ['home', 'bills', 'reports'],
  ['app'],
]

const zones = layers.slice(0, -1).flatMap((layer, row) =>
  layer.map((folder) => ({
    target: `./src/${folder}`,
    from: layers
      .slice(row + 1)
      .flat()
      .map((higher) => `./src/${higher}`),
    message: 'This module stands on a higher layer; see the layers in eslint.config.js.',
  })),
)

const borders = {
  axios: 'Send requests through callApi or $qyHttp of "@/server".',
  vant: 'Use the kit\'s tags and the services of "@/ui/messages".',
}
const storageMessage = 'Use the accessors of "@/core/state/storage".'

/**
 * @param {(keyof typeof borders)[]} names
 * @returns {['error', object]}
 */
const restrictImports = (...names) => [
  'error',
  {
    paths: names.map((name) => ({ name, message: borders[name], allowTypeImports: true })),
  },
]

export default ts.config(
  { ignores: ['dist', 'dist-test', 'node_modules', 'test-results', 'playwright-report'] },
  js.configs.recommended,
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    files: ['**/*.{ts,js,mjs,vue}'],
    plugins: { 'import-x': importX },
    languageOptions: {
      // Also needed for components that a linted file imports.
      parserOptions: { parser: ts.parser },
    },
    settings: {
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'], 'vue-eslint-parser': ['.vue'] },
      'import-x/resolver-next': [
        createNodeResolver({
          extensions: ['.ts', '.vue', '.js', '.mjs', '.json'],
          alias: { '@': [fileURLToPath(new URL('./src', import.meta.url))] },
        }),
      ],
    },
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true, allowUnsafeDynamicCyclicDependency: true }],
      'import-x/no-restricted-paths': ['error', { zones }],
      'import-x/no-duplicates': 'error',
      'no-undef': 'off',
      'no-restricted-globals': [
        'error',
        { name: 'localStorage', message: storageMessage },
        { name: 'sessionStorage', message: storageMessage },
      ],
      'no-restricted-imports': restrictImports('axios', 'vant'),
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-console': ['error', { allow: ['warn', 'error'] }],
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-non-null-assertion': 'error',
      '@typescript-eslint/consistent-type-imports': ['error', { disallowTypeAnnotations: false }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    files: ['**/*.vue'],
    plugins: { 'old-engines': oldEngines },
    rules: {
      'old-engines/text-beside-elements': 'error',
      'vue/multi-word-component-names': 'off',
      'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
      'vue/component-api-style': ['error', ['script-setup']],
      'vue/define-macros-order': 'error',
      'vue/require-default-prop': 'off',
      // Rows and cells edit the headers, lines and filter forms that they receive, so only props themselves
      // are read-only.
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      // Kept-alive screens are named after their routes, and kit components keep their established names.
      'vue/component-definition-name-casing': 'off',
      'vue/prop-name-casing': 'off',
      'vue/custom-event-name-casing': 'off',
      'vue/attribute-hyphenation': ['error', 'never', { ignore: [] }],
      'vue/v-on-event-hyphenation': 'off',
      'vue/no-v-html': 'error',
    },
  },
  // These folders wrap the restricted packages, so they may import them.
  {
    files: ['src/ui/kit/**', 'src/ui/messages/**', 'src/ui/weighing/**'],
    rules: { 'no-restricted-imports': restrictImports('axios') },
  },
  { files: ['src/server/**'], rules: { 'no-restricted-imports': restrictImports('vant') } },
  {
    files: ['src/core/state/storage.ts', '**/*.test.ts', 'vitest.setup.ts', 'e2e/**', 'scripts/**'],
    rules: { 'no-restricted-globals': 'off' },
  },
  // The route table refers to screens in higher layers, but always through import().
  { files: ['src/core/router/screens.ts'], rules: { 'import-x/no-restricted-paths': 'off' } },
  { files: ['scripts/**', 'practice-server/**', 'e2e/**'], rules: { 'no-console': 'off' } },
  prettier,
)
