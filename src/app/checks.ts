import type { Provider, EnvironmentProviders } from '@angular/core';

/** Providers for journeys only, whose build replaces this file with `checks.strict.ts`. */
export const checks: (Provider | EnvironmentProviders)[] = [];
