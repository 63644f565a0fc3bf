import { Component } from '@angular/core';
import { RouterOutlet } from '@angular/router';

@Component({ selector: 'app-tabs', imports: [RouterOutlet], template: `<router-outlet />` })
export class TabsPage {}
