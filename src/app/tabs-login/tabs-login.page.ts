import { Component } from '@angular/core';
import { RouterOutlet } from '@angular/router';

@Component({ selector: 'app-tabs-login', imports: [RouterOutlet], template: `<router-outlet />` })
export class TabsLoginPage {}
