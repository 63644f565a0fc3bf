/** What a dealer enters to activate a device for the customer who receives it. */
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

/** How complete the entries are, from 0 to 1. The documents count before there are any. */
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
