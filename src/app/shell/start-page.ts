import { EditionTraits } from '@env/editions';

export interface StartSituation {
  /** The published logged-in state, and the two flags that outlive a restart. */
  state: boolean;
  sessionLogin?: string;
  localLogin?: string;
  inItPage?: string;
  startsWith: EditionTraits['startsWith'];
  login: EditionTraits['login'];
  /** The page now open. */
  address: string;
  onSharedLinkSite: boolean;
  onLocalDevelopmentHost: boolean;
  /** A dealer's session ends with a reload, but the storage still tells whose it was. */
  isDealer: boolean;
  /** Where this user's work begins. */
  home: string;
}

interface StartPage {
  route: string;
  /** Leaves no way back to the page before. */
  replaces?: boolean;
}

/** Pages that need no session: whoever was sent to one stays there. */
const openToAll = ['/tabs-login/members/login', '/tabs-login/dealarlogin/login', '/live-track', '/fms-login'];

/** Where people sign up with their phones, and dealers add companies. */
const companyCreation = '/tabs-login/dashboard/add-company';

/** The page that a start of the app, a login or a log-out leads to; nothing where the user stays. */
export function startPage(now: StartSituation): StartPage | undefined {
  const login = { route: '/tabs-login/members/login', replaces: true };

  // The way back would lead to the login page, which ends the session.
  if (now.state && now.sessionLogin === 'true') return { route: now.home, replaces: true };
  if (now.startsWith === 'children') return now.localLogin === 'true' ? { route: '/student-dashboard' } : login;
  const isNobody = !now.state && now.sessionLogin !== 'true' && now.localLogin !== 'true';
  if (isNobody) {
    if (openToAll.includes(now.address)) return undefined;
    // Without a link, people can still find their trip there. They have no login.
    if (now.onSharedLinkSite) return { route: '/live-track', replaces: true };
    if (now.login === 'phoneCode' && now.address === companyCreation) return undefined;
    return now.onLocalDevelopmentHost || now.isDealer
      ? { route: '/tabs-login/dealarlogin/login', replaces: true }
      : login;
  }
  // Any other page was opened by its own address.
  const isUsual = now.startsWith === 'grid' || ['dashboard', 'gridView'].includes(now.inItPage || 'dashboard');
  return isUsual ? { route: now.home } : undefined;
}
