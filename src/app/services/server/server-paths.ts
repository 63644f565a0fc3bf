/**
 * Paths that this project has chosen itself. When you connect other servers, compare these paths and change them here:
 * the app and the demo server both use this list. Other assumptions about servers are listed in `docs/servers.md`.
 */
export const serverPaths = {
  /**
   * GET with `compId`, `branchId`, `area` "restrict" and `vechicle`: returns the restricted zones, in the same format
   * as the preferred zones.
   */
  restrictedZones: '/mobile/restrict',
  /** GET with `key`: returns the vehicle of a shared trip link, or a message if the link can't be opened. */
  tripLink: '/tracknow/link',
  /** GET with `companyId` and `userName`: returns the rights of a fleet manager. POST with `features` replaces them. */
  userFeatures: '/user/features',
  /**
   * POST with `imeino`, `companyid` and the changed fields of a device in the inventory: `SlotNumber`, `EsimProvider`,
   * `ExpiryDate` or `Comments`. Comments are added to the earlier ones.
   */
  iccidEdit: '/sensorise/updateIccidDetail',
  /** GET with `imeino`: returns the comments on a device, newest first. */
  iccidComments: '/sensorise/getIccidComments',
  /** POST with `imeino` and `companyid`: removes a device from the inventory. */
  iccidRemoval: '/sensorise/removeIccidDetail',
  /**
   * POST: adds a dealer. `companyID` and `userId` are those of the logged-in dealer, and `delaarID` is the id of the
   * new one. The other fields are `dealerName`, `password`, `whatApp`, `mobile`, `e_Mail`, `country`, `countryCode`,
   * `timeZone`, `state`, `city`, `taluk`, `pin`, `address`, `rtoArea`, `dtcZone`, `gstIn`, `panNo` and `adhaarNo`.
   */
  dealerCreation: '/global/dealerCreation',
  /**
   * GET with `userId`: returns this dealer and all dealers below in one flat list. The `parentId` of each is the
   * `dealerId` of the dealer above.
   */
  dealerHierarchy: '/global/getDealerHierarchy',
  /** GET: returns the sales invoices of all dealers. */
  salesInvoices: '/esim/getAllEsimSalesInvoice',
  /** GET: each of these four paths returns the invoices for one kind of service. */
  renewalInvoices: '/esim/getAllEsimRenewalInvoice',
  topupInvoices: '/esim/getAllEsimTopupInvoice',
  extensionInvoices: '/esim/getAllEsimExtendOneYearInvoice',
  certificateInvoices: '/esim/getAllEsimCertificateInvoice',
  /** GET with `pagename` and `approveid`: returns the lines of an approved invoice. */
  approvedLines: '/esim/getesimInvoiceLines',
  /**
   * POST with `approveid`, `dealerid`, `invoicedate`, `createdby` and the login for the accounting system: creates the
   * invoice from the lines of a pending one.
   */
  pendingInvoice: '/esim/savePendingZohoInvoice',
  /** GET with `approveid`: returns the details of an approved bill from the provider. */
  approvedBill: '/sensorise/getSensoriseBillDetails',
  /** GET with `companyid`: returns the deliveries of boxes to dealers. */
  deliveries: '/esim/getEsimSalesAll',
  /**
   * GET with `companyid`, `invoiceno`, `dealer` and `serialno` (empty for all boxes): returns the devices that a dealer
   * has bought.
   */
  boughtDevices: '/sensorise/getDealerSensoriseSalesAll',
  /**
   * POST with `imei`, `renewalno` (empty for the activation), `cardenddate` and `createdby`: corrects the end date of a
   * card.
   */
  cardEndDate: '/esim/saveCardEndDate',
  /** POST with `createdby` and a list of devices (`imeino`): marks their cards as active from today. */
  cardActivations: '/esim/saveEsimDeviceCAUpdate',
  /** POST with `renewalno`, `createdby` and a list of devices (`imeino`): corrects the `renewalrequestdate` of each. */
  renewalRequestDates: '/esim/saveEsimRenewalUpdate',
  /** POST with `renewalno` and `createdby`: updates the statuses of many cards at a renewal. */
  renewalStatuses: '/esim/saveEsimRenewalStatusUpdate',
  /** POST with `createdby`: adds a `comment` to each of many cards (`imeino`) at their activation. */
  activationComments: '/esim/saveEsimCACommentUpdate',
  /** POST with `renewalno` and `createdby`: adds comments to cards at a renewal. */
  renewalComments: '/esim/saveEsimRenewalCommentUpdate',
  /** GET with `imeino` and `dealer`: returns the activation and the renewals of the card in a device. */
  activationHistory: '/esim/getDeviceActivationHistory',
  /**
   * GET with `companyid`, `dealer` and `carequestid`: returns the devices of a request for commercial activation.
   * `invoiceno`, `serialno`, `iccidno` and `imeino` are optional filters, and empty if not used.
   */
  activationReport: '/sensorise/getDealerCAReport',
  /**
   * GET with `companyid` and `dealer`: returns the eSIM devices for which the dealer has requested an activation.
   * `carequestid`, `invoiceno` and `serialno` are optional filters, and empty if not used.
   */
  esimActivationReport: '/esim/getDealerCAReport',
  /**
   * GET with `companyid` and `dealer`: returns the eSIM devices of a dealer, or those of all dealers for the back
   * office.
   */
  customerDevices: '/esim/getDealerCustomerCADetails',
  /** GET with `companyid` and `dealer`: returns the eSIM devices that were replaced by others. */
  replacedDevices: '/esim/getDealerReplacedCADetails',
  /**
   * POST with `companyid`, `dealerid` and a list of devices: requests the renewal of their cards for a
   * `validityperiod`.
   */
  renewalRequest: '/esim/saveEsimRenewalRequest',
  /**
   * POST with `extendoneyearrequestid`, `iccidno`, `imei`, `validityperiod`, `createdby` and `comment`: confirms that
   * the card of a device was extended by a year.
   */
  extensionStatus: '/esim/saveEsimExtendOneYearStatus',
  /**
   * GET with `companyid`, `renewalno` and `renewalrequestno` (empty for all requests): returns the devices of that
   * renewal, newest first.
   */
  renewalReport: '/esim/getDealerRenewalReport',
  /** GET with `imeino`: returns the service requests for a device, each with the resulting state of its card. */
  statusHistory: '/esim/getDeviceStatusHistory',
  /** GET with `companyid`: returns when each device of a company last sent data. */
  lastReceived: '/global/getDeviceDataLastReceived',
  /** POST with `dealername`, `imeino`, `iccidno` and `createdby`: adds a dealer's device as a possible replacement. */
  deviceAddition: '/esim/addReplacementDevice',
  /**
   * POST with `oldiccidno`, `oldimeino`, `newiccidno`, `newimeino` and `replacedby`: replaces one device by another.
   */
  deviceReplacement: '/esim/replaceDevice',
  /** GET with `companyid`: returns the odometers of a company's vehicles, each with its last correction. */
  odometerDetails: '/global/getOdometerChangeDetails',
  /** POST with `imeino`, `odometer` (in kilometres) and `changedby`: corrects the odometer of a vehicle. */
  odometerChange: '/global/saveOdometerChange',
  /** POST with `serialno`, `dealer` and `changedby`: moves a box with its devices to another dealer. */
  boxDealerChange: '/esim/saveBoxDealerChange',
  /**
   * Both paths: PUT with the parts "vehicle", "capture", "camera" and "data". The first path adds the certificate of an
   * installed device, the second updates it.
   */
  certificateAddition: '/global/add/certificate',
  certificateUpdate: '/global/update/certificate',
  /** POST with `imeiNo` and `todayDate`: renews the subscription of a device from that day on. */
  subscriptionRenewal: '/device/subscriptionRenewal',
  /**
   * Both paths: POST with `schoolId`, `branchId` and the fields of a class. Each section of a class has its own record,
   * which the first path adds and the second one updates.
   */
  classAddition: '/class/addClass',
  classUpdate: '/class/updateClass',
  /** POST with `schoolId`, `branchId` and the fields of a gate: adds it. The server assigns its id. */
  gateAddition: '/gate/addGate',
  /** POST with the same fields and `gateid`: updates the gate. */
  gateUpdate: '/gate/updateGate',
  /**
   * Both paths: POST with `schoolId`, `branchId` and the fields of a tag. The first path adds it, the second updates
   * it.
   */
  tagAddition: '/tag/addtag',
  tagUpdate: '/tag/updatetag',
  /** GET with `serviceprovider`: returns the whitelisting groups that the dealers have with a provider. */
  whitelistingMaster: '/whitelisting/getWhiteListingDetails',
  /** POST to the fleet management server: adds or updates a trip. The `id` of a new trip is empty. */
  tripSaving: '/trip/fmsSaveTrip',
};

/**
 * Paths of reports. Each is a POST with `vin` ("All" for the fleet), the values of the report's form, `companyId` and
 * `userId`, and returns the rows of the report.
 */
export const reportPaths = {
  engineHours: '/report/engineHours',
  trips: '/report/tripSummary',
  executiveSummary: '/report/executiveSummary',
  driverBehaviour: '/report/driverBehaviour',
  statusSummary: '/report/statusSummary',
  alerts: '/report/alertReport',
  overspeed: '/report/overspeedDuration',
  speed: '/report/speedReport',
  movement: '/report/movementReport',
  temperature: '/report/tempratureReport',
  airConditioner: '/report/acReport',
  doorOpenings: '/report/doorOpenReport',
  doorSummary: '/report/doorSummary',
  doorCount: '/report/doorCount',
  alarms: '/report/alarmReport',
  fuel: '/report/fuelConsumption',
  maintenance: '/report/primitiveMaintanance',
  odometer: '/report/odometerReport',
  studentAlerts: '/report/studentAlert',
  attendance: '/report/attendance',
  /** In this request and the next two, `vin` is a plate number. Returns trips, each with its `income` and `expense`. */
  haulierTrips: '/report/fmsTripReport',
  /**
   * The request also contains `tripname`, which is empty for all trips. Returns the `entries` and a `summary` with
   * their totals: `TotalExpense`, `TotalExpenseCount`, `TotalIncome`, `TotalIncomeCount`, `List` ("Profit" or "Loss")
   * and `value`.
   */
  entries: '/report/incomeAndExpense',
  /**
   * Returns three records: the rows of each group, the totals of each group, and the totals of all groups. A row is an
   * array of three values: the vehicle, the cost and the number of entries.
   */
  entryGroups: '/report/incomeAndExpenseGroup',
};
