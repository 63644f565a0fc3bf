import { HttpClient, HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, Observable, throwError } from 'rxjs';
import { environment } from '@env/environment';
import { ToastController } from '@app/services/overlay-controllers';

const failure = 'Something bad happened; please try again later.';

/** Asks the helpdesk, which is no server of ours and knows the installation by a credential of its own. */
@Injectable({ providedIn: 'root' })
export class TicketServiceService {
  private readonly http = inject(HttpClient);
  private readonly toasts = inject(ToastController);

  ticketGet<T>(url: string) {
    return this.send<T>('GET', url);
  }

  ticketPost<T>(url: string, data: object) {
    return this.send<T>('POST', url, data);
  }

  ticketPostImage<T>(url: string, data: FormData) {
    return this.send<T>('POST', url, data);
  }

  /** An empty answer is an empty record. The user hears of a failure here, and whoever asked gets an error. */
  private send<T>(method: string, url: string, body?: object): Observable<Partial<T>> {
    const credential = new HttpHeaders({ Authorization: `Basic ${environment.credential.helpdesk}` });
    const headers = body instanceof FormData ? credential : credential.set('Content-Type', 'application/json');
    return this.http.request<T | null>(method, url, { headers, body }).pipe(
      map(answer => answer ?? {}),
      catchError(() => {
        void this.tell();
        return throwError(() => new Error(failure));
      }),
    );
  }

  private async tell() {
    const toast = await this.toasts.create({
      message: failure,
      duration: 2000,
      position: 'top',
      cssClass: 'refusal',
      icon: 'alert-circle-outline',
    });
    await toast.present();
  }
}
