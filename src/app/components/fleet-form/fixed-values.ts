/** What every new vehicle is registered with, in groups, since the servers expect the keys in their order. */
export const neverLinked = {
  oldCheckRoad: 0,
  oldcheckFreeForm: 0,
  oldcheckGeoZone: 0,
  oldchecklandMark: 0,
  oldcheckshift: 0,
};

export const untoldPapers = {
  group: 'true',
  dateofpurchase: 'true',
  insuranceExpiry: 'true',
  landMark: 'true',
  prefRest: 'true',
  expectedvehiclemilage: '0',
  contactNo: 'true',
  fuelTanklit: 'true',
  roadGeo: 'true',
  freeForm: 'true',
  additionalWarranty: 'true',
  dateofreg: 'true',
  regexpiry: 'true',
};

export const usualServices = {
  preventiveselect: 3000,
  preventivelimitselect: 30,
  scheduleselect: 3000,
  schedulelimitselect: 30,
  PreventiveMaintenanceType: 'hours',
};

export const unwiredInputs = {
  digitalInput1: '|',
  digitalInput2: '|',
  digitalInput3: '|',
  digitalInput4: '|',
  DigitalOutput: '|||',
  analoginput1: '|||',
  analoginput2: '|||',
  analoginput3: '|||',
  analoginput4: '|||',
  onewiredinput: '',
  actual1: '',
  mv1: '',
  actual2: '',
  mv2: '',
  actual3: '',
  mv3: '',
  actual4: '',
  mv4: '',
};

export const notLinked = {
  checkDevice: 0,
  checkOperator: 0,
  checkshift: -1,
  checkRoadGeo: -1,
  checkFreeForm: -1,
  checkGeoZone: -1,
  checklandMark: -1,
  showHierarchy: false,
};
