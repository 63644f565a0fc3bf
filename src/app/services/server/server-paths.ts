/**
 * Paths that we had to choose ourselves. When you connect other servers, compare these paths with theirs and change
 * them here: the app and the demo server both use this list. For our other assumptions about servers, see
 * `docs/servers.md`.
 */
export const serverPaths = {
  /**
   * GET with `compId`, `branchId`, `area` (always "restrict") and `vechicle`: returns the restricted zones, in the same
   * format as the preferred ones.
   */
  restrictedZones: '/mobile/restrict',
  /** GET with the `key` of a shared trip link: returns the vehicle, or a message if the link can't be opened. */
  tripLink: '/tracknow/link',
  /**
   * GET with `companyId` and `userName`: returns a fleet manager's permissions. POST with the same keys and `features`:
   * replaces them.
   */
  userFeatures: '/user/features',
  /**
   * POST with `imeino`, `companyid` and the changed field (`SlotNumber`, `EsimProvider`, `ExpiryDate` or `Comments`):
   * updates a device in the inventory. A new comment is added to the earlier ones.
   */
  iccidEdit: '/sensorise/updateIccidDetail',
  /** GET with `imeino`: returns a device's comments, newest first. */
  iccidComments: '/sensorise/getIccidComments',
  /** POST with `imeino` and `companyid`: removes a device from the inventory. */
  iccidRemoval: '/sensorise/removeIccidDetail',
  /**
   * POST: adds a dealer. `companyID` and `userId` belong to the logged-in dealer, and `delaarID` is the new dealer's
   * id. The other fields are `dealerName`, `password`, `whatApp`, `mobile`, `e_Mail`, `country`, `countryCode`,
   * `timeZone`, `state`, `city`, `taluk`, `pin`, `address`, `rtoArea`, `dtcZone`, `gstIn`, `panNo` and `adhaarNo`.
   */
  dealerCreation: '/global/dealerCreation',
  /**
   * GET with `userId`: returns this dealer and their sub-dealers at all levels, as a flat list. `parentId` is the
   * `dealerId` of the dealer one level up, if there is one.
   */
  dealerHierarchy: '/global/getDealerHierarchy',
  /** GET: returns the sales invoices of all dealers. */
  salesInvoices: '/esim/getAllEsimSalesInvoice',
  /** GET: each of these four paths returns the invoices for one type of service. */
  renewalInvoices: '/esim/getAllEsimRenewalInvoice',
  topupInvoices: '/esim/getAllEsimTopupInvoice',
  extensionInvoices: '/esim/getAllEsimExtendOneYearInvoice',
  certificateInvoices: '/esim/getAllEsimCertificateInvoice',
  /** GET with `pagename` and `approveid`: returns the lines of an approved invoice. */
  approvedLines: '/esim/getesimInvoiceLines',
  /**
   * POST with the lines of a pending invoice, `approveid`, `dealerid`, `invoicedate`, `createdby` and the login for the
   * accounting system: generates the invoice.
   */
  pendingInvoice: '/esim/savePendingZohoInvoice',
  /** GET with `approveid`: returns the details of an approved provider bill. */
  approvedBill: '/sensorise/getSensoriseBillDetails',
  /** GET with `companyid`: returns the deliveries of boxes to dealers. */
  deliveries: '/esim/getEsimSalesAll',
  /**
   * GET with `companyid`, `invoiceno`, `dealer` and `serialno` (empty for all boxes): returns the devices that the
   * dealer bought with that invoice.
   */
  boughtDevices: '/sensorise/getDealerSensoriseSalesAll',
  /**
   * POST with `imei`, `renewalno` (empty for the activation), `cardenddate` and `createdby`: corrects a card's end
   * date.
   */
  cardEndDate: '/esim/saveCardEndDate',
  /**
   * POST with `createdby` and a list of devices (`imeino`): marks their cards as active from today, unless they have
   * already been activated.
   */
  cardActivations: '/esim/saveEsimDeviceCAUpdate',
  /**
   * POST with `renewalno`, `createdby` and a list of devices (`imeino`), each with a `renewalrequestdate`: corrects the
   * dates on which their renewals were requested.
   */
  renewalRequestDates: '/esim/saveEsimRenewalUpdate',
  /**
   * POST with `renewalno`, `createdby` and the rows of a spreadsheet: updates the status of many cards for that
   * renewal.
   */
  renewalStatuses: '/esim/saveEsimRenewalStatusUpdate',
  /**
   * POST with `createdby` and a list of devices (`imeino`), each with a `comment`: adds the comments to the activations
   * of their cards.
   */
  activationComments: '/esim/saveEsimCACommentUpdate',
  /**
   * POST with `renewalno`, `createdby` and a list of devices (`imeino`), each with a `comment`: adds the comments to
   * that renewal of their cards.
   */
  renewalComments: '/esim/saveEsimRenewalCommentUpdate',
  /** GET with `imeino` and `dealer`: returns the activation and the renewals of a device's card. */
  activationHistory: '/esim/getDeviceActivationHistory',
  /**
   * GET with `companyid`, `dealer` and `carequestid`: returns the devices in a commercial activation (CA) request.
   * `invoiceno`, `serialno`, `iccidno` and `imeino` are optional filters, which are empty if unused.
   */
  activationReport: '/sensorise/getDealerCAReport',
  /**
   * GET with `companyid` and `dealer`: returns the eSIM devices for which the dealer has requested an activation. The
   * back office gets those of all dealers. `carequestid`, `invoiceno` and `serialno` are optional filters, which are
   * empty if unused.
   */
  esimActivationReport: '/esim/getDealerCAReport',
  /** GET with `companyid` and `dealer`: returns a dealer's eSIM devices. The back office gets those of all dealers. */
  customerDevices: '/esim/getDealerCustomerCADetails',
  /**
   * GET with `companyid` and `dealer`: returns a dealer's eSIM devices that have been replaced. The back office gets
   * those of all dealers.
   */
  replacedDevices: '/esim/getDealerReplacedCADetails',
  /**
   * POST with `companyid`, `dealerid` and a list of devices, each with a `validityperiod`: requests the renewal of
   * their cards.
   */
  renewalRequest: '/esim/saveEsimRenewalRequest',
  /**
   * POST with `extendoneyearrequestid`, `iccidno`, `imei`, `validityperiod`, `createdby` and `comment`: confirms that a
   * device's card was extended by a year.
   */
  extensionStatus: '/esim/saveEsimExtendOneYearStatus',
  /**
   * GET with `companyid`, `renewalno` and `renewalrequestno` (empty for all requests): returns the devices for which
   * that renewal was requested, newest first.
   */
  renewalReport: '/esim/getDealerRenewalReport',
  /** GET with `imeino`: returns the service requests for a device's card, each with the resulting card status. */
  statusHistory: '/esim/getDeviceStatusHistory',
  /** GET with `companyid`: returns when a company's devices last sent data. */
  lastReceived: '/global/getDeviceDataLastReceived',
  /** POST with `dealername`, `imeino`, `iccidno` and `createdby`: adds a dealer's device as a possible replacement. */
  deviceAddition: '/esim/addReplacementDevice',
  /**
   * POST with `oldiccidno`, `oldimeino`, `newiccidno`, `newimeino` and `replacedby`: replaces one device with another.
   */
  deviceReplacement: '/esim/replaceDevice',
  /**
   * GET with `companyid`: returns the odometer readings of a company's vehicles, each with its latest correction, if
   * any.
   */
  odometerDetails: '/global/getOdometerChangeDetails',
  /** POST with `imeino`, `odometer` (in kilometres) and `changedby`: corrects a vehicle's odometer reading. */
  odometerChange: '/global/saveOdometerChange',
  /** POST with `serialno`, `dealer` and `changedby`: moves a box and the devices in it to another dealer. */
  boxDealerChange: '/esim/saveBoxDealerChange',
  /**
   * PUT with form data that consists of "vehicle", "capture", "camera" and "data": adds an installed device's
   * certificate. `certificateUpdate` takes the same data and updates the certificate.
   */
  certificateAddition: '/global/add/certificate',
  certificateUpdate: '/global/update/certificate',
  /**
   * POST with `imeiNo` and `todayDate`: renews a device's subscription on that day. If it hasn't ended yet, the new
   * period starts when the current one ends, so that customers who renew early don't lose any days.
   */
  subscriptionRenewal: '/device/subscriptionRenewal',
  /**
   * POST with `schoolId`, `branchId` and the fields of a class: adds the class. `classUpdate` takes the same fields and
   * updates it. Each section of a class is a separate record.
   */
  classAddition: '/class/addClass',
  classUpdate: '/class/updateClass',
  /** POST with `schoolId`, `branchId` and the fields of a gate: adds the gate. The server assigns its id. */
  gateAddition: '/gate/addGate',
  /** POST with the same fields as `gateAddition` and a `gateid`: updates the gate. */
  gateUpdate: '/gate/updateGate',
  /**
   * POST with `schoolId`, `branchId` and the fields of a tag: adds the tag. `tagUpdate` takes the same fields and
   * updates it.
   */
  tagAddition: '/tag/addtag',
  tagUpdate: '/tag/updatetag',
  /** GET with `serviceprovider`: returns the whitelisting groups of all dealers for that provider. */
  whitelistingMaster: '/whitelisting/getWhiteListingDetails',
  /** POST to the fleet management server: adds or updates a trip. The `id` is empty for a new trip. */
  tripSaving: '/trip/fmsSaveTrip',
};

/**
 * Report paths. Each request is a POST with `vin` ("All" for the whole fleet), the values of the report's form,
 * `companyId` and `userId`. The response contains the report's rows.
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
   * For this report and the next two, hauliers send a plate number as `vin`. This one returns trips, each with its
   * `income` and `expense`.
   */
  haulierTrips: '/report/fmsTripReport',
  /**
   * The request also contains `tripname`, which is empty for all trips. The response contains the `entries` and a
   * `summary` with their totals: `TotalExpense`, `TotalExpenseCount`, `TotalIncome`, `TotalIncomeCount`, `List`
   * ("Profit" or "Loss") and `value`.
   */
  entries: '/report/incomeAndExpense',
  /**
   * Returns an array of three records: the rows of each group, the total of each group, and the overall totals. Each
   * row is an array of the vehicle, the cost and the number of entries.
   */
  entryGroups: '/report/incomeAndExpenseGroup',
};
