import { HttpClient, HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, Observable, throwError } from 'rxjs';
import { environment } from '@env/environment';
import { ToastController } from '@app/services/overlay-controllers';

const failure = 'Something bad happened; please try again later.';

/** Sends requests to the helpdesk, an external server with its own credential for each deployment. */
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

  /** Emits an empty record for an empty response. A failure shows an error message and is passed on to the caller. */
  private send<T>(method: string, url: string, body?: object): Observable<Partial<T>> {
    const credential = new HttpHeaders({ Authorization: `Basic ${environment.credential.helpdesk}` });
    const headers = body instanceof FormData ? credential : credential.set('Content-Type', 'application/json');
    return this.http.request<T | null>(method, url, { headers, body }).pipe(
      map(answer => answer ?? {}),
      catchError(() => {
        void this.showFailure();
        return throwError(() => new Error(failure));
      }),
    );
  }

  private async showFailure() {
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
