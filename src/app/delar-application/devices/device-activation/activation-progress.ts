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

export const mailPattern = /^[a-zA-Z0-9_.+-]+@[a-zA-Z0-9-]+.[a-zA-Z0-9-.]+$/;

/** Returns how complete the form is, from 0 to 1. The documents always add 0.04, even if there are none. */
export function activationProgress(entries: typeof emptyActivation) {
  const { imeiNO, customerName, address, mobile, mail, proof, vehNo, ChassisNo, EngineNo } = entries;
  const filled = [
    ChassisNo.length >= 5,
    customerName.length >= 3,
    address.length >= 5,
    imeiNO.length === 15,
    EngineNo.length >= 4,
    vehNo.length >= 4,
    proof.length >= 4,
    !mail || mailPattern.test(mail),
    mobile.length === 10,
  ];
  return (4 + 10 * filled.filter(Boolean).length) / 100;
}
