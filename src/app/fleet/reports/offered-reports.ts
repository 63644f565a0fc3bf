import { catalogue } from './catalogue';

/** The reports that a login's menu names, in its order. */
export const offeredReports = (menu: readonly string[]) =>
  [...new Set(menu)].flatMap(name => catalogue.find(({ menuName }) => menuName === name) ?? []);
