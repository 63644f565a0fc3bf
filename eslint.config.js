import eslint from '@eslint/js';
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';
import layers from './tools/layers.js';

/** Selector for nodes at the start of a template block, ignoring any `@let` declarations and plain text before them. */
const atStart = ':not(:not(LetDeclaration, Text) ~ *)';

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
    plugins: { local: layers },
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      'local/layers': 'error',
      // Importing from Ionic's main entry point would make the login page load the controls of all other pages, too.
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          paths: [
            {
              name: '@ionic/angular',
              message: "Import each control from its own path, such as '@ionic/angular/ion-button'.",
              allowTypeImports: true,
            },
          ],
          patterns: [
            {
              group: ['@app/**/ajax.service', '@app/**/common.service'],
              message: 'Use Server, ServerActions or Dialogs instead.',
            },
          ],
        },
      ],
      '@angular-eslint/no-output-native': 'off',
    },
  },
  {
    files: ['**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      // When a browser translates the page, it replaces text nodes with elements that Angular doesn't know about.
      'no-restricted-syntax': [
        'error',
        {
          // Selects that use `selectedIndex` are exempt, because they don't send the option's text.
          selector:
            "Element[name='select']:not(:has([name='selectedIndex'])) Element[name='option']:not(:has(> [name='value']))",
          message:
            'Add a value to this <option>. Without it, the app sends the translated text if the browser translates the page.',
        },
        {
          selector: `:matches(ForLoopBlock, ForLoopBlock > IfBlock${atStart} > IfBlockBranch) > :matches(BoundText, Text[value=/\\S/])${atStart}`,
          message:
            'Wrap this text in an element. Text at the start of a @for block breaks pages that the browser translates.',
        },
      ],
    },
  },
);
