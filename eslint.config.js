import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import typescript from 'typescript-eslint';

/** The folders of `src/core`, from top to bottom: each imports only from those below it. */
const ROOMS = 'scan account school features files requests navigation dialogs device texts'.split(' ');

const SPREAD_LITERAL = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression',
  message: 'These properties stand in the object itself, where the compiler sees unknown ones.',
};

export default defineConfig(
  { ignores: ['dist/', '.angular/', 'android/', 'ios/', 'test-results/'] },
  {
    files: ['**/*.ts'],
    extends: [typescript.configs.recommended, typescript.configs.stylistic],
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      'no-restricted-syntax': ['error', SPREAD_LITERAL],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/prefer-on-push-component-change-detection': 'error',
      '@angular-eslint/prefer-signals': 'error',
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/no-output-native': 'off',
    },
  },
  ...ROOMS.slice(1).map((room, above) => ({
    files: [`src/core/${room}/*.ts`],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: `^\\.\\./(${ROOMS.slice(0, above + 1).join('|')})/`,
              message: 'A folder of src/core imports only from those below it, in the order above.',
            },
          ],
        },
      ],
    },
  })),
  {
    files: ['src/{pages,components}/**/*.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        SPREAD_LITERAL,
        {
          selector:
            "Decorator[expression.callee.name='Injectable'] Property[key.name='providedIn'][value.value='root']",
          message: "What a page asks of a service goes to that page's school: providedIn 'any'.",
        },
      ],
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            'Element[name="ion-icon"]:not(:has(TextAttribute[name=/^aria-/])):not(:has(BoundAttribute[name=/^aria-/]))',
          message:
            'A screen reader reads an icon as "picture": aria-hidden="true", or an aria-label where no words say it.',
        },
      ],
    },
  },
);
