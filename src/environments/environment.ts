import { isDevMode } from '@angular/core';

/**
 * Default settings. When the app starts, `loadSettings` overrides them with the deployment's `settings.json`. Some also
 * change at run time, for example when the user switches to the demo server, so read them whenever you build a request
 * instead of keeping copies.
 *
 * Every deployment needs `serverUrl.web`, `serverUrl.websocket`, `app.entryPoint`, `credential.live` and
 * `map.roadTiles`. The others are only needed for single features. See `docs/settings.json` for an example.
 */
interface Environment {
  production: boolean;
  serverUrl: {
    /** The main REST server. Don't end this or any other URL in this group with a slash. */
    web: string;
    /** The fleet management server. */
    fmsUrl: string;
    /** Helpdesk API for support tickets. Use a proxy that keeps the real API key secret. */
    ticketUrl: string;
    /** Server for device commands, the alert cache and vehicle diagnosis. */
    Admin: string;
    /** The dealer portal's own REST server. Only the charts on the "eSIM dashboards" page use it. */
    portal: string;
    /** The live socket server. The app adds `/livetrack` to this URL. */
    websocket: string;
    /** A second live socket URL, which the app doesn't use. */
    adminSocket: string;
  };
  /**
   * Sites and demo servers that the app treats differently. Origins include the protocol (`https://fleet.example`),
   * host names don't (`fleet.example`).
   */
  host: {
    /**
     * Host name of the demo server that users can switch to on the login page. It must listen on ports 8081 and 8091,
     * and support HTTPS there unless the app itself is loaded over plain HTTP.
     */
    demo: string;
    /**
     * Origin of the public site for shared trip links. Visitors without a link get a trip search there instead of a
     * login page.
     */
    sharedLink: string;
    /** Host name of the dealer portal, which opens the dealer login by default. */
    dealerPortal: string;
    /** Host name of a development server that opens the dealer login by default. */
    localDev: string;
    /** Host name of a second demo server. Requests to it also use `credential.demo`. */
    localDemo: string;
    /** Origin of a site whose login page doesn't offer the demo. */
    noDemoOrigin: string;
    /** URLs of white-label logos, keyed by the site's origin. They replace the company's own logo. */
    whiteLabelLogos: Record<string, string>;
  };
  app: {
    /** Name of the app. Also selects the edition, if `editions.ts` has one with this name. */
    appName: string;
    /**
     * Version number of this release in the app stores. Increase it with every release, because phones prompt for an
     * update if the server announces a higher version.
     */
    appVersion: number;
    /** The app's identifier in the app stores. */
    package: string;
    /**
     * Identifies this deployment in fleet logins and live requests. If it's "unknown", the app adopts the server's
     * value when it refreshes the company's settings.
     */
    entryPoint: string;
    /** URL of the logo on the login pages. */
    loginImgUrl: string;
    /** URL of the login pages' background image. */
    bgImage: string;
    /** Phone numbers of test accounts, which log in without a code. */
    testPhoneNumbers: string[];
    /** Test accounts for parents, which log in with a fixed code. The code is still sent as a text message. */
    parentTestAccounts: { mobileNo: string; code: number | string }[];
  };
  /**
   * HTTP Basic credentials, encoded as base64. Demo servers get `demo` instead of `live`. Support tickets are
   * unavailable without `helpdesk`.
   */
  credential: { live: string; demo: string; helpdesk: string };
  /**
   * Operating system names that the server expects in push registrations. Leave a name empty if that platform's app has
   * no push service. Otherwise, the Android app would crash when it requests a token.
   */
  pushTag: { android: string; ios: string };
  map: {
    /**
     * URL template for map tiles, with the placeholders {x}, {y} and {z}. If the tiles are spread across numbered
     * hosts, include the range, such as {0-3}.
     */
    roadTiles: string;
    hybridTiles: string;
    /** Script URL of the commercial web map. The app appends the company's API key. */
    script: string;
    /**
     * Other hosts that the map script loads code, styles and fonts from. The app adds them to its content security
     * policy.
     */
    scriptHosts: string[];
    /** URL of the geocoding service that turns addresses into positions. */
    addressSearch: string;
    /** Base URL of the routing service, which works out how a vehicle got from one reported position to the next. */
    routing: string;
    /** Base URL of the public map site that shows places and directions. */
    placePage: string;
  };
  /** Accounts for the cameras in the Android app. Live cameras are unavailable if any of these values is empty. */
  camera: { administrator: string; viewer: string; password: string };
  /**
   * ID of the company whose preferences configure vehicle diagnosis for everyone: the available types of diagnosis, and
   * the command for each device model.
   */
  diagnosisCompany: string;
  /**
   * ID of the company whose preferences list the ways to alert parents, such as text messages. All schools share this
   * list.
   */
  alertModeCompany: string;
  /**
   * Ten-digit phone number to send with messages from schools to parents. The server requires one, although it's the
   * same for all messages.
   */
  broadcastMobile: string;
  /** E-mail address that receives the alerts for vehicles that users add in the app. */
  alertMail: string;
  /** Initial password for companies that dealers create. We also send it when a company is edited. */
  companyPassword: string;
  /** Four-digit password for the device commands that dealers send. It's the same for all devices. */
  commandPassword: string;
  /** URL of any public PDF. The "Saved files" page offers it as a sample download. */
  samplePdf: string;
  /** The manufacturer's postal address, printed on box stickers. */
  stickerAddress: string;
  /** URL of the watermark image behind fitment certificates. */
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
