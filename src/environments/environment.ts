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
    /** Its second address. The app opens no socket there. */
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
    /** The edition; `editions.ts` tells what it changes. */
    appName: string;
    /**
     * The version of this release in the app stores; it rises with each one. Phones are offered an update at each login
     * when the servers have published a higher one.
     */
    appVersion: number;
    /** The app's identifier in the app stores. */
    package: string;
    /** Identifies this deployment in every login and live request. */
    entryPoint: string;
    /** The logo of the login pages, and the picture behind them. */
    loginImgUrl: string;
    bgImage: string;
    /** Phone numbers that log in without an SMS. */
    testPhoneNumbers: string[];
    /** Parents who log in with a fixed code, without an SMS. */
    parentTestAccounts: { mobileNo: string; code: number | string }[];
  };
  /**
   * HTTP Basic credentials, as base64 text. The live one never goes to a demo server. Without one for the helpdesk
   * there are no tickets.
   */
  credential: { live: string; demo: string; helpdesk: string };
  /** How the server names the two kinds of phone in push registrations. Empty where push messages are not set up. */
  pushTag: { android: string; ios: string };
  map: {
    /** Tile addresses with {x}, {y} and {z}; {0-3} stands for the numbered host aliases. */
    roadTiles: string;
    hybridTiles: string;
    /** Script of the commercial web map; the company's own key is added. */
    script: string;
    /** Where else that script fetches code, styles and fonts from. */
    scriptHosts: string[];
    /** Search for places by their address. */
    addressSearch: string;
    /** Finds the route that a vehicle has driven. */
    routing: string;
    /** Place page of the web map site. */
    placePage: string;
  };
  /** Accounts of the camera bridge. Cameras are off while they are empty. */
  camera: { administrator: string; viewer: string; password: string };
  /** The company under which the server keeps the commands and kinds of the vehicle diagnosis. */
  diagnosisCompany: string;
  /** The company under which the server stores the methods of alerting parents, for all schools. */
  alertModeCompany: string;
  /** Ten digits, which the server wants with every message that a school sends to its parents. */
  broadcastMobile: string;
  /** Where the server sends the alerts of vehicles that users add. */
  alertMail: string;
  /** The first password of all companies that dealers create; the servers expect the same one when they are edited. */
  companyPassword: string;
  /** Four digits, which the devices take dealers' commands with. */
  commandPassword: string;
  /** Any public PDF, offered on the page of saved files. */
  samplePdf: string;
  /** The manufacturer's postal address, which is printed on the stickers of boxes. */
  stickerAddress: string;
  /** The picture beneath the certificates of fitted devices. */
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
