import { HttpClient, HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, Observable, throwError } from 'rxjs';
import { environment } from '@env/environment';
import { ToastController } from '@app/services/overlay-controllers';

const failureMessage = 'Something bad happened; please try again later.';

/** Sends requests to the helpdesk, an external server. Each deployment has its own credentials for it. */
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

  /**
   * Sends a request and emits the response, or `{}` if it's empty. If the request fails, shows an error message and
   * passes an error on to the caller.
   */
  private send<T>(method: string, url: string, body?: object): Observable<Partial<T>> {
    const authorization = new HttpHeaders({ Authorization: `Basic ${environment.credential.helpdesk}` });
    // Let the browser set the content type for uploads, because it has to include the multipart boundary.
    const hasFiles = body instanceof FormData;
    const headers = hasFiles ? authorization : authorization.set('Content-Type', 'application/json');
    return this.http.request<T | null>(method, url, { headers, body }).pipe(
      map(response => response ?? {}),
      catchError(() => {
        void this.showFailureToast();
        return throwError(() => new Error(failureMessage));
      }),
    );
  }

  private async showFailureToast() {
    const toast = await this.toasts.create({
      message: failureMessage,
      duration: 2000,
      position: 'top',
      cssClass: 'error',
      icon: 'alert-circle-outline',
    });
    await toast.present();
  }
}
