/*
 * Sets the lint rules for the TypeScript code and the Angular templates, and keeps the folders of
 * `src` in layers. Import bans are regular expressions built from the two folder lists, and syntax
 * bans are selectors on the syntax tree. When several entries match a file, the options of a later
 * one replace those of an earlier one for the same rule. That is why the shared selectors are
 * listed again in each `no-restricted-syntax`.
 */
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import typescript from 'typescript-eslint';

/** The folders of `src`. Each folder imports only from itself and from the folders before it. */
const FOLDERS = ['core', 'directives', 'pipes', 'components', 'pages', 'app'];

/** The folders of `src/core`, with the same rule. */
const CORE_FOLDERS = 'texts device dialogs navigation requests files features school account scan'.split(' ');

/** Matches imports from the folders that come after `folder` in `order`. */
const laterThan = (folder, order) => ({
  regex: `^(\\.\\./)+(${order.slice(order.indexOf(folder) + 1).join('|')})/`,
  message: `A folder imports only from those before it in this order: ${order.join(', ')}.`,
});

/** Matches imports from other features. `toPages` is the relative path from the importing file to `src/pages`. */
const otherFeature = (toPages) => ({
  regex: `^${toPages.replaceAll('.', '\\.')}[^.]`,
  message: 'A feature imports nothing from another feature. Move shared code to src/components or src/core.',
});

/**
 * Forbids imports in `files`. Pass all patterns in one call, because ESLint uses only the last `no-restricted-imports`
 * for a file.
 */
const forbidImports = (files, ...patterns) => ({
  files: [files],
  rules: { 'no-restricted-imports': ['error', { patterns }] },
});

/**
 * Reports `{ ...{ a: 1 } }` but not `{ ...(b ? { a: 1 } : {}) }`, because `>` requires the inner
 * literal to be the direct operand of the spread.
 */
const SPREAD_LITERAL = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression',
  message: 'Write these properties directly in the object: a spread literal hides misspelt ones from the compiler.',
};

/**
 * Reports `const [a, b] = [1, 2]`. Destructuring a variable or a call result is allowed, and so is
 * the swap `[a, b] = [b, a]`, which is an assignment and not a declaration.
 */
const PACKED_VALUES = {
  selector: "VariableDeclarator[id.type='ArrayPattern'][init.type='ArrayExpression']",
  message: 'Write one declaration for each value, instead of packing the values into a list.',
};

/** The ids of apps, such as `bundleId`, are always text. */
const ID = '/^(id|createBy|(?!appBundle|bundle|showType)\\w+Id)$/';
/**
 * Reports `member.id === userId`, but not a comparison with `undefined` or a literal on the right.
 * A name counts if it is `id`, `createBy` or ends in `Id`, unless it starts with `appBundle`,
 * `bundle` or `showType`. Either side is enough for a match.
 */
const STRICT_ID_COMPARISON = {
  selector:
    "BinaryExpression[operator=/^[!=]==$/]:not([right.type='Literal'], [right.name='undefined'])" +
    `:matches([left.name=${ID}], [left.property.name=${ID}], [right.name=${ID}], [right.property.name=${ID}])`,
  message: 'Compare ids with `sameId`: some services send them as numbers, others as text.',
};

/**
 * The entries for `src/core/<folder>` repeat the ban on later `src` folders, since they replace
 * the general entry for `core`. The last core folder gets no entry of its own: nothing comes after
 * it, and the general one still covers it. Pages need two entries because the path to another
 * feature depends on depth. With `../`, the pattern matches `../danger/x` but not `../../core/x`,
 * and one level deeper the prefix is `../../`.
 */
export default defineConfig(
  { ignores: ['dist/', '.angular/', 'android/', 'ios/', 'test-results/'] },
  {
    files: ['**/*.ts'],
    extends: [typescript.configs.recommended, typescript.configs.stylistic],
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'always' }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      'no-restricted-syntax': ['error', SPREAD_LITERAL, PACKED_VALUES],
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
      'no-restricted-syntax': ['error', SPREAD_LITERAL, PACKED_VALUES, STRICT_ID_COMPARISON],
    },
  },
  ...['core', 'directives', 'pipes', 'components'].map((folder) =>
    forbidImports(`src/${folder}/**/*.ts`, laterThan(folder, FOLDERS)),
  ),
  ...CORE_FOLDERS.slice(0, -1).map((folder) =>
    forbidImports(`src/core/${folder}/*.ts`, laterThan('core', FOLDERS), laterThan(folder, CORE_FOLDERS)),
  ),
  forbidImports('src/pages/*/*.ts', laterThan('pages', FOLDERS), otherFeature('../')),
  forbidImports('src/pages/*/*/*.ts', laterThan('pages', FOLDERS), otherFeature('../../')),
  {
    files: ['src/{pages,components}/**/*.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        SPREAD_LITERAL,
        PACKED_VALUES,
        STRICT_ID_COMPARISON,
        {
          selector:
            "Decorator[expression.callee.name='Injectable'] Property[key.name='providedIn'][value.value='root']",
          message:
            "Use providedIn: 'any'. Each page then has its own instance, which sends requests for the school of that page.",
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
            'Screen readers announce an icon as "image". Add aria-hidden="true", or an aria-label if no text says the same.',
        },
      ],
    },
  },
);
