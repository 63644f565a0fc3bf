/**
 * Paths that this project has chosen itself. When you connect other servers, compare these paths and change them here:
 * the app and the demo server both use this list. Other assumptions about servers are listed in `docs/servers.md`.
 */
export const assumedPaths = {
  /** GET with `compId`, `branchId`, `area` "restrict" and `vechicle`: the restricted zones, like the preferred ones. */
  restrictedZones: '/mobile/restrict',
  /** GET with `key`: the vehicle of a shared trip link, or a message why there is none. */
  tripLink: '/tracknow/link',
  /** GET with `companyId` and `userName`: what a fleet manager may open and do; POST with `features` changes it. */
  userFeatures: '/user/features',
  /**
   * POST with `imeino`, `companyid` and what is changed of a device in the inventory: `SlotNumber`, `EsimProvider`,
   * `ExpiryDate` or `Comments`. A comment joins the former ones.
   */
  iccidEdit: '/sensorise/updateIccidDetail',
  /** GET with `imeino`: the comments on a device, newest first. */
  iccidComments: '/sensorise/getIccidComments',
  /** POST with `imeino` and `companyid`: a device that leaves the inventory. */
  iccidRemoval: '/sensorise/removeIccidDetail',
  /**
   * POST: a new dealer, with `companyID` and `userId` of the one who creates him. His own id is `delaarID`; the others
   * are `dealerName`, `password`, `whatApp`, `mobile`, `e_Mail`, `country`, `countryCode`, `timeZone`, `state`, `city`,
   * `taluk`, `pin`, `address`, `rtoArea`, `dtcZone`, `gstIn`, `panNo` and `adhaarNo`.
   */
  dealerCreation: '/global/dealerCreation',
  /** GET with `userId`: this dealer and all beneath. */
  dealerHierarchy: '/global/getDealerHierarchy',
  /** GET: the sales invoices of all dealers. */
  salesInvoices: '/esim/getAllEsimSalesInvoice',
  /** The same for services, one list for each kind. */
  renewalInvoices: '/esim/getAllEsimRenewalInvoice',
  topupInvoices: '/esim/getAllEsimTopupInvoice',
  extensionInvoices: '/esim/getAllEsimExtendOneYearInvoice',
  certificateInvoices: '/esim/getAllEsimCertificateInvoice',
  /** GET with `pagename` and `approveid`: the lines of an approved invoice. */
  approvedLines: '/esim/getesimInvoiceLines',
  /**
   * POST with `approveid`, `dealerid`, `invoicedate`, `createdby` and the login of the accounts: makes the invoice out
   * of the lines of a pending one.
   */
  pendingInvoice: '/esim/savePendingZohoInvoice',
  /** GET with `approveid`: what an approved bill of the provider is for. */
  approvedBill: '/sensorise/getSensoriseBillDetails',
  /** GET with `companyid`: the deliveries of boxes to dealers. */
  deliveries: '/esim/getEsimSalesAll',
  /**
   * GET with `companyid`, `invoiceno`, `dealer` and `serialno` (empty for all boxes): the devices that a dealer bought.
   */
  boughtDevices: '/sensorise/getDealerSensoriseSalesAll',
  /**
   * POST with `imei`, `renewalno` (empty for the activation), `cardenddate` and `createdby`: the right end of a card.
   */
  cardEndDate: '/esim/saveCardEndDate',
  /** POST with `createdby`: the devices (`imeino`) whose cards are active as of today. */
  cardActivations: '/esim/saveEsimDeviceCAUpdate',
  /** POST with `renewalno` and `createdby`: devices (`imeino`), each with the `renewalrequestdate` that is right. */
  renewalRequestDates: '/esim/saveEsimRenewalUpdate',
  /** POST with `renewalno` and `createdby`: the statuses of many cards at a renewal, like those at the activation. */
  renewalStatuses: '/esim/saveEsimRenewalStatusUpdate',
  /** POST with `createdby`: a `comment` on each of many cards (`imeino`) at their activation. */
  activationComments: '/esim/saveEsimCACommentUpdate',
  /** POST with `renewalno` and `createdby`: the same at a renewal. */
  renewalComments: '/esim/saveEsimRenewalCommentUpdate',
  /** GET with `imeino` and `dealer`: what became of the requests for a device's card. */
  activationHistory: '/esim/getDeviceActivationHistory',
  /**
   * GET with `companyid`, `dealer` and `carequestid`: the devices of a request for commercial activation. `invoiceno`,
   * `serialno`, `iccidno` and `imeino` narrow it, and are empty otherwise.
   */
  activationReport: '/sensorise/getDealerCAReport',
  /**
   * GET with `companyid`, `dealer` and what was chosen of a request, its invoices and boxes: the eSIM devices in it.
   */
  esimActivationReport: '/esim/getDealerCAReport',
  /** GET with `companyid` and `dealer`: the eSIM devices of a dealer, or those of all dealers for the back office. */
  customerDevices: '/esim/getDealerCustomerCADetails',
  /** The same, of those that other devices have replaced. */
  replacedDevices: '/esim/getDealerReplacedCADetails',
  /** POST with `companyid` and `dealerid`: devices whose cards are to be renewed for a `validityperiod`. */
  renewalRequest: '/esim/saveEsimRenewalRequest',
  /**
   * POST with `extendoneyearrequestid`, `iccidno`, `imei`, `validityperiod`, `createdby` and `comment`: the card of a
   * device has been extended by a year.
   */
  extensionStatus: '/esim/saveEsimExtendOneYearStatus',
  /**
   * GET with `companyid`, `renewalno` and `renewalrequestno` (empty for all requests): the devices of that renewal,
   * newest first.
   */
  renewalReport: '/esim/getDealerRenewalReport',
  /** GET with `imeino`: the requests for a device, each with the card state that it led to. */
  statusHistory: '/esim/getDeviceStatusHistory',
  /** GET with `companyid`: when the devices of a company last sent data. */
  lastReceived: '/global/getDeviceDataLastReceived',
  /** POST with `dealername`, `imeino`, `iccidno` and `createdby`: a dealer's device that can replace another. */
  deviceAddition: '/esim/addReplacementDevice',
  /** POST with `oldiccidno`, `oldimeino`, `newiccidno`, `newimeino` and `replacedby`: a single replacement. */
  deviceReplacement: '/esim/replaceDevice',
  /** GET with `companyid`: the odometers of a company's vehicles, each with its last correction. */
  odometerDetails: '/global/getOdometerChangeDetails',
  /** POST with `imeino`, `odometer` (in kilometres) and `changedby`: corrects what a vehicle's odometer shows. */
  odometerChange: '/global/saveOdometerChange',
  /** POST with `serialno`, `dealer` and `changedby`: gives a box with its devices to another dealer. */
  boxDealerChange: '/esim/saveBoxDealerChange',
  /** PUT with the parts "vehicle", "capture", "camera" and "data": the certificate of a fitted device. */
  certificateAddition: '/global/add/certificate',
  certificateUpdate: '/global/update/certificate',
  /** POST with `imeiNo` and `todayDate`: a device whose subscription is renewed from that day on. */
  subscriptionRenewal: '/device/subscriptionRenewal',
  /** POST with `schoolId`, `branchId` and a class: a new section of it, or what is changed of one. */
  classAddition: '/class/addClass',
  classUpdate: '/class/updateClass',
  /** POST with `schoolId`, `branchId` and a gate, which the server gives its id. */
  gateAddition: '/gate/addGate',
  gateUpdate: '/gate/updateGate',
  /** POST with `schoolId`, `branchId` and a tag. */
  tagAddition: '/tag/addtag',
  tagUpdate: '/tag/updatetag',
  /** GET with `serviceprovider`: the whitelisting groups that the dealers have with a provider. */
  whitelistingMaster: '/whitelisting/getWhiteListingDetails',
  /** POST to the fleet management server: a trip, new with an empty `id`. */
  tripSaving: '/trip/fmsSaveTrip',
};

/**
 * POST with `vin` ("All" for the fleet), what the report's form asks for, `companyId` and `userId`: the report's rows.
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
  /**
   * For hauliers, `vin` holds a plate here and in the next two. Answers trips, each with its `income` and `expense`.
   */
  haulierTrips: '/report/fmsTripReport',
  /**
   * With `tripname` too; empty for all trips. Answers `entries`, and as `summary` what they come to: `TotalExpense`,
   * `TotalExpenseCount`, `TotalIncome`, `TotalIncomeCount`, `List` ("Profit" or "Loss") and `value`.
   */
  entries: '/report/incomeAndExpense',
  /**
   * Answers three records: the rows of each group, what each group comes to, and the sums of all. A row is a list of
   * vehicle, cost and number of entries.
   */
  entryGroups: '/report/incomeAndExpenseGroup',
};
