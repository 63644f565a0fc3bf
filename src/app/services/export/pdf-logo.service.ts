import { Injectable } from '@angular/core';
import acme from './pictures/acme.png';
import brand from './pictures/brand.png';
import noImage from './pictures/no-image.png';
import pirlot from './pictures/pirlot.png';

/** The logos that stand on PDFs, by the company's key, as data addresses of PNG pictures. */
@Injectable({ providedIn: 'root' })
export class PdfLogoService {
  readonly imgdata: Readonly<Record<string, string>> = {
    Qentadorvask: brand,
    Pirlot: pirlot,
    acme,
    /** Goes to the server where a form was sent without its document. */
    no_img: noImage,
  };
}
