import { Injectable } from '@angular/core';
import acme from './pictures/acme.png';
import brand from './pictures/brand.png';
import noImage from './pictures/no-image.png';
import pirlot from './pictures/pirlot.png';

/** Company id → the company's logo for PDFs, as the data URL of a PNG image. */
@Injectable({ providedIn: 'root' })
export class PdfLogoService {
  readonly imgdata: Readonly<Record<string, string>> = {
    Qentadorvask: brand,
    Pirlot: pirlot,
    acme,
    /** Placeholder for forms that are sent without a document. */
    no_img: noImage,
  };
}
