import { EditionTraits } from '@env/editions';

export interface StartSituation {
  /** Whether the user is logged in. The two `login` flags below come from storage and survive a restart. */
  state: boolean;
  sessionLogin?: string;
  localLogin?: string;
  inItPage?: string;
  startsWith: EditionTraits['startsWith'];
  login: EditionTraits['login'];
  /** Path of the current page. */
  address: string;
  onSharedLinkSite: boolean;
  onLocalDevelopmentHost: boolean;
  /** Whether the last session was a dealer's. It ends with a reload, but leaves traces in the storage. */
  isDealer: boolean;
  /** The user's start page after a login. */
  home: string;
}

interface StartPage {
  route: string;
  /** Whether the start page replaces the current history entry, so that the back button doesn't return to it. */
  replaces?: boolean;
}

/** Pages that need no session. A user without one stays there. */
const publicPages = ['/tabs-login/members/login', '/tabs-login/dealarlogin/login', '/live-track', '/fms-login'];

/** Used for the sign-up with a phone number, and by dealers to add companies. */
const companyCreation = '/tabs-login/dashboard/add-company';

/** Returns the page to open after the app starts or the user logs in or out, or `undefined` to stay on the page. */
export function startPage(now: StartSituation): StartPage | undefined {
  const login = { route: '/tabs-login/members/login', replaces: true };

  // Replace the login page in the history, because returning to it would end the session.
  if (now.state && now.sessionLogin === 'true') return { route: now.home, replaces: true };
  if (now.startsWith === 'children') return now.localLogin === 'true' ? { route: '/student-dashboard' } : login;
  const isLoggedOut = !now.state && now.sessionLogin !== 'true' && now.localLogin !== 'true';
  if (isLoggedOut) {
    if (publicPages.includes(now.address)) return undefined;
    // Visitors of this site have no login, but can find their trip without a link.
    if (now.onSharedLinkSite) return { route: '/live-track', replaces: true };
    if (now.login === 'phoneCode' && now.address === companyCreation) return undefined;
    return now.onLocalDevelopmentHost || now.isDealer
      ? { route: '/tabs-login/dealarlogin/login', replaces: true }
      : login;
  }
  // With any other setting, the user stays on the page that the URL has opened.
  const opensHome = now.startsWith === 'grid' || ['dashboard', 'gridView'].includes(now.inItPage || 'dashboard');
  return opensHome ? { route: now.home } : undefined;
}
