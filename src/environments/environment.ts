import { isDevMode } from '@angular/core';

/**
 * The default settings of a deployment. `settings.json` overrides them before the app starts, and some change at run
 * time, so read them whenever you build a request, and don't keep copies.
 *
 * Every deployment needs `serverUrl`, `app.entryPoint`, `credential.live` and `map.roadTiles`. The others are only
 * needed for single features. `docs/settings.json` is an example.
 */
interface Environment {
  production: boolean;
  serverUrl: {
    /** The main REST server. No URL in this group ends with a slash. */
    web: string;
    /** The fleet management server. */
    fmsUrl: string;
    /** The helpdesk of the support tickets. */
    ticketUrl: string;
    /** The command service: device commands, alert cache, diagnosis. */
    Admin: string;
    /** The dealer portal's own REST server. */
    portal: string;
    /** The live socket server. The app adds `/livetrack` to this URL. */
    websocket: string;
    /** Another URL of the live socket server. The app doesn't use it. */
    adminSocket: string;
  };
  /** Sites with special behaviour. An origin looks like `https://fleet.example`, a host name like `fleet.example`. */
  host: {
    /**
     * Host name of the demo server that the login page offers. It uses the ports 8081 and 8091, and must support HTTPS
     * there if the app itself is loaded with HTTPS.
     */
    demo: string;
    /** Origin of the public site for trip links, which never redirects to a login. */
    sharedLink: string;
    /** Host name of the dealers' site, which starts with the dealer login. */
    dealerPortal: string;
    /** Host name of a development server that starts with the dealer login. */
    localDev: string;
    /** Host name of another demo server, which also receives the demo credential. */
    localDemo: string;
    /** Origin on which the login page offers no demo. */
    noDemoOrigin: string;
    /** Web origin → URL of the logo that is shown there. */
    whiteLabelLogos: Record<string, string>;
  };
  app: {
    /** The edition. `editions.ts` lists the differences between editions. */
    appName: string;
    /**
     * Version of this release in the app stores. Increase it with each release: at the login, phones offer an update if
     * the servers have published a higher version.
     */
    appVersion: number;
    /** The app's identifier in the app stores. */
    package: string;
    /** Identifies this deployment in every login and live request. */
    entryPoint: string;
    /** URL of the logo on the login pages. */
    loginImgUrl: string;
    /** URL of the background picture of the login pages. */
    bgImage: string;
    /** Phone numbers that log in without an SMS. */
    testPhoneNumbers: string[];
    /** Accounts of parents who log in with a fixed code, without an SMS. */
    parentTestAccounts: { mobileNo: string; code: number | string }[];
  };
  /**
   * HTTP Basic credentials, encoded as base64. `live` is never sent to a demo server. Without `helpdesk`, the app has
   * no support tickets.
   */
  credential: { live: string; demo: string; helpdesk: string };
  /**
   * The operating systems of phones, as the server expects them in push registrations. Empty if push messages aren't
   * set up.
   */
  pushTag: { android: string; ios: string };
  map: {
    /** URL of the map tiles, with the placeholders {x}, {y} and {z}. {0-3} stands for the numbers of several hosts. */
    roadTiles: string;
    hybridTiles: string;
    /** URL of the script of the commercial web map. The app adds the company's API key. */
    script: string;
    /** Other hosts from which that script loads code, styles and fonts. */
    scriptHosts: string[];
    /** URL of the service that finds places by their address. */
    addressSearch: string;
    /** URL of the service that finds the route that a vehicle has driven. */
    routing: string;
    /** Base URL of the public map site that shows places and directions. */
    placePage: string;
  };
  /** Accounts for the cameras that the phone app shows. If they are empty, it shows none. */
  camera: { administrator: string; viewer: string; password: string };
  /** The company under which the server keeps the commands and kinds of the vehicle diagnosis. */
  diagnosisCompany: string;
  /** The company under which the server stores the methods of alerting parents, for all schools. */
  alertModeCompany: string;
  /** A phone number of ten digits, which the server requires for every message from a school to parents. */
  broadcastMobile: string;
  /** E-mail address to which the server sends the alerts of vehicles that users add. */
  alertMail: string;
  /** Initial password of all companies that dealers create. The servers also expect it when a company is edited. */
  companyPassword: string;
  /** Password of four digits, without which devices ignore the commands of dealers. */
  commandPassword: string;
  /** URL of any public PDF, which the page of saved files offers as an example. */
  samplePdf: string;
  /** The manufacturer's postal address, which is printed on the stickers of boxes. */
  stickerAddress: string;
  /** URL of the picture in the background of fitment certificates. */
  certificateWatermark: string;
}

export const environment: Environment = {
  production: !isDevMode(),
  serverUrl: { web: '', fmsUrl: '', ticketUrl: '', Admin: '', portal: '', websocket: '', adminSocket: '' },
  host: {
    demo: '',
    sharedLink: '',
    dealerPortal: '',
    localDev: '',
    localDemo: '',
    noDemoOrigin: '',
    whiteLabelLogos: {},
  },
  app: {
    appName: 'Fleet',
    appVersion: 1,
    package: '',
    entryPoint: '',
    loginImgUrl: 'assets/logo.svg',
    bgImage: '',
    testPhoneNumbers: [],
    parentTestAccounts: [],
  },
  credential: { live: '', demo: '', helpdesk: '' },
  pushTag: { android: 'Android', ios: 'IOS' },
  map: { roadTiles: '', hybridTiles: '', script: '', scriptHosts: [], addressSearch: '', routing: '', placePage: '' },
  camera: { administrator: '', viewer: '', password: '' },
  diagnosisCompany: '',
  alertModeCompany: 'demo',
  broadcastMobile: '',
  alertMail: '',
  companyPassword: '',
  commandPassword: '',
  samplePdf: '',
  stickerAddress: '',
  certificateWatermark: '',
};
