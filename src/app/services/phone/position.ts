export interface Position {
  lat: number;
  lng: number;
}

export const positionNotFoundText = 'Your position could not be found.';

/** Asks for the permission where that is due. Fails when the user or the phone refuses. */
export async function currentPosition(): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation');
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true });
  return { lat: coords.latitude, lng: coords.longitude };
}
