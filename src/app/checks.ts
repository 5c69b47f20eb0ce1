import type { Provider, EnvironmentProviders } from '@angular/core';

/** Extra checks of the build that the journeys run on: none in a release. */
export const checks: (Provider | EnvironmentProviders)[] = [];
