import type { Provider, EnvironmentProviders } from '@angular/core';

/** Extra checks while journeys run. Their build replaces this file with `checks.strict.ts`. */
export const checks: (Provider | EnvironmentProviders)[] = [];
