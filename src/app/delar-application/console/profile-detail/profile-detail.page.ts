import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

export interface Profile {
  firstName?: string;
  lastName?: string;
  emailAddress?: string;
  contactNo?: string;
  fax?: string;
  addressLine1?: string;
  addressLine2?: string;
  addressCity?: string;
  countryCode?: string;
  userPasswd?: string;
}

/** Shows the logged-in dealer's profile. */
@Component({
  selector: 'app-profile-detail',
  imports: [ResourceStatusComponent, IonIcon, PageComponent],
  template: `
    <app-page width="form" heading="Profile">
      <section class="panel">
        <app-resource-status [resource]="profile">
          <header>
            <ion-icon class="tinted" name="business-outline" aria-hidden="true" />
            <h2>{{ detail().firstName }} {{ detail().lastName }}</h2>
          </header>
          <dl>
            @for (line of lines(); track line.label) {
              <dt>{{ line.label }}</dt>
              <dd>{{ line.text }}</dd>
            }
          </dl>
        </app-resource-status>
      </section>
    </app-page>
  `,
  styleUrl: './profile-detail.page.css',
})
export class ProfileDetailPage {
  private readonly server = inject(Server);
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly profile = serverResource<Profile>(() => this.getProfile(), {});
  protected readonly detail = this.profile.value;

  protected readonly lines = computed(() => {
    const { userId, contactNo, email, addressLine1, addressLine2, addressCity, countryCode } = correctMisnamedKeys(
      this.detail(),
    );
    const address = [addressLine1, addressLine2, addressCity, countryCode].filter(Boolean).join(', ');
    return [
      { label: 'User id', text: userId || '---' },
      { label: 'Mobile', text: contactNo || '---' },
      { label: 'E-mail', text: email || '---' },
      { label: 'Address', text: address || '---' },
    ];
  });

  private getProfile() {
    const { companyId, userId } = this.dealer;
    return this.server
      .loadRecord<Profile>(post('/user/getUserDetails', { companyId, userName: userId }), {
        requiredField: 'emailAddress',
      })
      .pipe(map(profile => profile && withoutPassword(profile)));
  }
}

/** The server sends the user id as `emailAddress`, and the e-mail address as `fax`. */
const correctMisnamedKeys = ({ emailAddress: userId, fax: email, ...profile }: Profile) => ({
  ...profile,
  userId,
  email,
});

const withoutPassword = (profile: Profile): Profile => ({ ...profile, userPasswd: undefined });
