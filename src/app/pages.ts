import { COMPONENT_PAGES } from '../components/components.pages';
import { ACCOUNT_PAGES } from '../pages/account/account.pages';
import { SHELL_PAGES } from '../pages/shell/shell.pages';
import { TRIAL_PAGES } from './checks';

/** Every page that can be opened by its name: one line a feature. */
export const PAGES = {
  ...COMPONENT_PAGES,
  ...SHELL_PAGES,
  ...ACCOUNT_PAGES,
  ...TRIAL_PAGES,
};
