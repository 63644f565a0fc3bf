import eslint from '@eslint/js';
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';
import local from './tools/layers.js';

/** What stands first in a template's block, or has only a `@let` before it. */
const first = ':not(:not(LetDeclaration, Text) ~ *)';

export default tseslint.config(
  { ignores: ['dist', '.angular', 'android', 'ios', 'test-results', 'playwright-report'] },
  {
    files: ['**/*.ts'],
    extends: [eslint.configs.recommended, tseslint.configs.strict, tseslint.configs.stylistic],
    rules: {
      '@typescript-eslint/no-non-null-assertion': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-extraneous-class': ['error', { allowWithDecorator: true }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-dynamic-delete': 'off',
    },
  },
  {
    files: ['src/**/*.ts'],
    plugins: { local },
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      'local/layers': 'error',
      // Through Ionic's main entry, every page's controls would be loaded with the login page.
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          paths: [{ name: '@ionic/angular', message: "Import from the control's own path.", allowTypeImports: true }],
          patterns: [
            {
              group: ['@app/**/ajax.service', '@app/**/common.service'],
              message: 'Screens take Server, Answers and Dialogs.',
            },
          ],
        },
      ],
      '@angular-eslint/no-output-native': 'off',
      'no-restricted-syntax': [
        'error',
        {
          selector: "ObjectExpression:has(> [key.name='decides']) > Property > * > UnaryExpression[operator='void']",
          message: 'Hand back the promise. Without it nobody checks whether the decision still stands.',
        },
      ],
    },
  },
  {
    files: ['**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      // A browser that translates the page puts elements of its own in place of the texts.
      'no-restricted-syntax': [
        'error',
        {
          // Where the code reads the selectedIndex, no text is sent.
          selector:
            "Element[name='select']:not(:has([name='selectedIndex'])) Element[name='option']:not(:has(> [name='value']))",
          message: 'Give the <option> a value. Without one, a translated page sends the translation.',
        },
        {
          selector: `:matches(ForLoopBlock, ForLoopBlock > IfBlock${first} > IfBlockBranch) > :matches(BoundText, Text[value=/\\S/])${first}`,
          message: 'Put this text into an element. What a @for repeats begins with one, or translated pages go wrong.',
        },
      ],
    },
  },
);
