export const vehicleModel: Record<string, string> = { CAR: '' };
