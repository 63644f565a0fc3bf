/** Initial entries of the form that activates a device for a customer. */
export const emptyActivation = {
  imeiNO: '',
  customerName: '',
  address: '',
  mobile: '',
  mail: '',
  proof: '',
  proofNumber: '',
  vehNo: '',
  ChassisNo: '',
  EngineNo: '',
};

export const emailPattern = /^[a-zA-Z0-9_.+-]+@[a-zA-Z0-9-]+.[a-zA-Z0-9-.]+$/;

const percentPerField = 10;
/** Progress that doesn't depend on the entries. */
const basePercent = 4;

/** Returns how complete the form is, from 0 to 1. */
export function calculateActivationProgress(entries: typeof emptyActivation) {
  const { imeiNO, customerName, address, mobile, mail, proof, vehNo, ChassisNo, EngineNo } = entries;
  const fieldChecks = [
    ChassisNo.length >= 5,
    customerName.length >= 3,
    address.length >= 5,
    imeiNO.length === 15,
    EngineNo.length >= 4,
    vehNo.length >= 4,
    proof.length >= 4,
    !mail || emailPattern.test(mail),
    mobile.length === 10,
  ];
  const completeFieldCount = fieldChecks.filter(isComplete => isComplete).length;
  return (completeFieldCount * percentPerField + basePercent) / 100;
}
