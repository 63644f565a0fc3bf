import { edition } from '@env/editions';
import { environment } from '@env/environment';

/** Gives the page the edition's colours and name. */
export function dressEdition() {
  const { accent, brand } = edition();
  const { style } = document.documentElement;
  style.setProperty('--accent', accent);
  if (brand) style.setProperty('--brand', brand);
  document.title = environment.app.appName;
}
