import { Component } from '@angular/core';
@Component({ selector: 'app-dashboard', template: `x` })
export class DashboardPage {}
