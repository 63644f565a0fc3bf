import { EditionTraits } from '@env/editions';

/** Key in the browser's storage for the name of the user's start page. */
export const initialPageKey = 'inItPage';

export interface StartSituation {
  /** Whether `AuthenticationService` reports a login. `false` when the app starts, even if there is a stored login. */
  isAuthenticated: boolean;
  /** `'true'` after a login in this tab. Survives a reload. */
  loginOfThisTab?: string;
  /** `'true'` after a login in any tab of this browser. Survives a restart. */
  loginOfThisBrowser?: string;
  /** Name of the page that the user has chosen as start page, such as "dashboard" (the default) or "gridView". */
  initialPage?: string;
  edition: Pick<EditionTraits, 'startPage' | 'login'>;
  /** For example "/live-track", without the "#" that precedes it in the URL. */
  currentPath: string;
  isSharedLinkSite: boolean;
  isDevelopmentHost: boolean;
  /**
   * Whether the last session was a dealer's. A dealer's session ends with a reload, but leaves traces in the storage.
   */
  wasDealerSession: boolean;
  /** Path of the user's start page after a login. */
  homePath: string;
}

interface StartPage {
  path: string;
  /** Whether the start page replaces the current history entry, so that the back button doesn't return to it. */
  replaceUrl?: boolean;
}

const fleetLogin: StartPage = { path: '/tabs-login/members/login', replaceUrl: true };
const dealerLogin: StartPage = { path: '/tabs-login/dealarlogin/login', replaceUrl: true };
const tripSearch: StartPage = { path: '/live-track', replaceUrl: true };

const stayOnPage = undefined;

/**
 * Start pages that also open after a restart or reload of the app. Users with any other start page stay on the page
 * that the URL has opened.
 */
const initialPagesOpenedAfterReload = ['dashboard', 'gridView'];

/** Pages that need no session. Users who aren't logged in stay on them. */
const publicPaths = [fleetLogin.path, dealerLogin.path, tripSearch.path, '/fms-login'];

/** Used for the sign-up with a phone number, and by dealers to add companies. */
const companyCreationPath = '/tabs-login/dashboard/add-company';

/** Returns the page to open after the app starts or the user logs in or out, or `stayOnPage`. */
export function findStartPage(situation: StartSituation): StartPage | undefined {
  const { isAuthenticated, edition, homePath } = situation;
  const hasLoginInTab = situation.loginOfThisTab === 'true';
  const hasLoginInBrowser = situation.loginOfThisBrowser === 'true';

  const hasJustLoggedIn = isAuthenticated && hasLoginInTab;
  // Replace the login page in the history, because returning to it would end the session.
  if (hasJustLoggedIn) return { path: homePath, replaceUrl: true };

  const isParentApp = edition.startPage === 'children';
  if (isParentApp) return hasLoginInBrowser ? { path: '/student-dashboard' } : fleetLogin;

  const isLoggedOut = !isAuthenticated && !hasLoginInTab && !hasLoginInBrowser;
  return isLoggedOut ? findPageWithoutLogin(situation) : findPageAfterReload(situation);
}

/** Returns the page to open after a reload or restart of the app, if the user is still logged in. */
function findPageAfterReload({ edition, initialPage, homePath }: StartSituation): StartPage | undefined {
  const opensHomePage =
    edition.startPage === 'grid' || initialPagesOpenedAfterReload.includes(initialPage || 'dashboard');
  return opensHomePage ? { path: homePath } : stayOnPage;
}

function findPageWithoutLogin(situation: StartSituation): StartPage | undefined {
  const { currentPath, edition, isSharedLinkSite, isDevelopmentHost, wasDealerSession } = situation;
  if (publicPaths.includes(currentPath)) return stayOnPage;
  // Visitors of this site have no login, but can find their trip without a link.
  if (isSharedLinkSite) return tripSearch;
  const isSigningUp = edition.login === 'phoneCode' && currentPath === companyCreationPath;
  if (isSigningUp) return stayOnPage;
  return isDevelopmentHost || wasDealerSession ? dealerLogin : fleetLogin;
}
