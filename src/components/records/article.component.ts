import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/**
 * A card for a published text, such as a notice or a regulation. Content with the attribute `note` (author, date) is
 * shown below the title.
 */
@Component({
  selector: 'app-article',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header>
      <h1>{{ heading() || '无标题' }}</h1>
      <p class="soft small"><ng-content select="[note]" /></p>
    </header>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
    }
    header {
      margin-bottom: 16px;
      text-align: center;
    }
    h1 {
      margin-bottom: 6px;
      font-size: 20px;
      line-height: 1.4;
      text-wrap: balance;
      overflow-wrap: anywhere;
    }
  `,
  host: { class: 'card padded' },
})
export class Article {
  readonly heading = input<string>();
}
