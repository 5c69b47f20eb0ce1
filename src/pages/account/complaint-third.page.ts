import { ChangeDetectionStrategy, Component } from '@angular/core';
@Component({ selector: 'app-complaint-third-page', changeDetection: ChangeDetectionStrategy.OnPush, template: '' })
export class ComplaintThirdPage {}
