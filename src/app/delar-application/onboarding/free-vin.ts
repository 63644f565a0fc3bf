const mostDraws = 100;

/** Draws the company's id with three digits behind it until nobody has that VIN; nothing when none was found. */
export async function freeVin(companyId: string, isTaken: (vin: string) => Promise<boolean>) {
  for (let draw = 0; draw < mostDraws; draw++) {
    const vin = `${companyId}${100 + Math.floor(Math.random() * 900)}`;
    if (!(await isTaken(vin))) return vin;
  }
  return undefined;
}

export const noFreeVin = 'No free VIN was found. Please try again.';
