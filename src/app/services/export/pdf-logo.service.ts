import { Injectable } from '@angular/core';
import acme from './pictures/acme.png';
import brand from './pictures/brand.png';
import noImage from './pictures/no-image.png';
import pirlot from './pictures/pirlot.png';

/** Company logos for PDFs, keyed by company ID. Each one is a PNG as a data URL. */
@Injectable({ providedIn: 'root' })
export class PdfLogoService {
  readonly imgdata: Readonly<Record<string, string>> = {
    Qentadorvask: brand,
    Pirlot: pirlot,
    acme,
    /** Placeholder for forms that are submitted without a document. */
    no_img: noImage,
  };
}
