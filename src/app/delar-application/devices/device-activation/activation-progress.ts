/** Initial values for the device activation form. */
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
/** Added to the progress regardless of what the user has entered. */
const basePercent = 4;

/** Returns the form's progress as a fraction. Even a complete form gets at most 0.94. */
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
