import { EditionTraits } from '@env/editions';

/** Storage key for the name of the user's start page. */
export const initialPageKey = 'inItPage';

export interface StartSituation {
  /** Whether `AuthenticationService` reports a login. Starts out as `false`, even if a login is stored. */
  isAuthenticated: boolean;
  /** `'true'` after a fleet login in this tab. Survives a reload. */
  loginOfThisTab?: string;
  /**
   * `'true'` if the stored session belongs to a fleet user or parent, who may have logged in from another tab. Survives
   * a restart.
   */
  loginOfThisBrowser?: string;
  /** Name of the start page that the user has chosen, e.g. "gridView". Defaults to "dashboard". */
  initialPage?: string;
  edition: Pick<EditionTraits, 'startPage' | 'login'>;
  /** The URL's hash without the "#", e.g. "/live-track". */
  currentPath: string;
  isSharedLinkSite: boolean;
  isDevelopmentHost: boolean;
  /**
   * Whether the last session was a dealer's. Reloading the page ends a dealer's session, but leaves some of its data in
   * the storage.
   */
  wasDealerSession: boolean;
  /** Whether the storage contains the phone number of a visitor who is signing up. */
  hasSignUpNumber: boolean;
  /** Path of the start page for logged-in users. */
  homePath: string;
}

interface StartPage {
  path: string;
  /** Whether to replace the current history entry, so that the back button skips the page that the user is leaving. */
  replaceUrl?: boolean;
}

const fleetLogin: StartPage = { path: '/tabs-login/members/login', replaceUrl: true };
const dealerLogin: StartPage = { path: '/tabs-login/dealarlogin/login', replaceUrl: true };
const tripSearch: StartPage = { path: '/live-track', replaceUrl: true };

const stayOnPage = undefined;

/**
 * Users with one of these start pages return to it after reloading or restarting the app. Users with any other start
 * page stay on the page in the URL, unless their edition has a fixed start page.
 */
const initialPagesOpenedAfterReload = ['dashboard', 'gridView'];

/** Pages that work without a session. Logged-out users can stay on them, except in the parents' app. */
const publicPaths = [fleetLogin.path, dealerLogin.path, tripSearch.path, '/fms-login'];

/** Visitors sign up here with their phone number, and dealers add companies. */
const companyCreationPath = '/tabs-login/dashboard/add-company';

/**
 * Decides which page to open when the app starts, a fleet user logs in, or anyone logs out. Returns `stayOnPage` to
 * keep the current one.
 */
export function findStartPage(situation: StartSituation): StartPage | undefined {
  const { isAuthenticated, edition, homePath } = situation;
  const hasLoginInTab = situation.loginOfThisTab === 'true';
  const hasLoginInBrowser = situation.loginOfThisBrowser === 'true';

  const hasJustLoggedIn = isAuthenticated && hasLoginInTab;
  // Replace the login page in the history, because returning to it could end the session.
  if (hasJustLoggedIn) return { path: homePath, replaceUrl: true };

  const isParentApp = edition.startPage === 'children';
  if (isParentApp) return hasLoginInBrowser ? { path: '/student-dashboard' } : fleetLogin;

  const isLoggedOut = !isAuthenticated && !hasLoginInTab && !hasLoginInBrowser;
  return isLoggedOut ? findPageWithoutLogin(situation) : findPageAfterReload(situation);
}

/** Returns the page to open if the user is still logged in after a reload or restart. */
function findPageAfterReload({ edition, initialPage, homePath }: StartSituation): StartPage | undefined {
  const opensHomePage =
    edition.startPage === 'grid' || initialPagesOpenedAfterReload.includes(initialPage || 'dashboard');
  return opensHomePage ? { path: homePath } : stayOnPage;
}

function findPageWithoutLogin(situation: StartSituation): StartPage | undefined {
  const { currentPath, edition, isSharedLinkSite, isDevelopmentHost, wasDealerSession, hasSignUpNumber } = situation;
  if (publicPaths.includes(currentPath)) return stayOnPage;
  // Visitors to the shared-link site have no login, but they can look up their trip by its details.
  if (isSharedLinkSite) return tripSearch;
  const isOnSignUpPage = edition.login === 'phoneCode' && currentPath === companyCreationPath;
  // Dealers use the same page. If one of them reloads it, they have to log in again.
  const isReloadedDealer = wasDealerSession && !hasSignUpNumber;
  if (isOnSignUpPage && !isReloadedDealer) return stayOnPage;
  return isDevelopmentHost || wasDealerSession ? dealerLogin : fleetLogin;
}
