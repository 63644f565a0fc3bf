import { edition } from '@env/editions';
import { environment } from '@env/environment';

/** Applies the edition's colours and sets the document title to the app's name. */
export function applyEditionLook() {
  const { accent, brand } = edition();
  const { style } = document.documentElement;
  style.setProperty('--accent', accent);
  if (brand) style.setProperty('--brand', brand);
  document.title = environment.app.appName;
}
