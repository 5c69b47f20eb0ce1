import type { Provider, EnvironmentProviders } from '@angular/core';

/** Empty in the app. The build for journeys replaces this file with `checks.strict.ts`. */
export const checks: (Provider | EnvironmentProviders)[] = [];
