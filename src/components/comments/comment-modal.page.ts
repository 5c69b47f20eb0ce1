import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Page } from '../../core/navigation/page';
import { FocusedDirective } from '../../directives/focused.directive';
import { PageHeader } from '../page/page-header.component';

/** Modal page for writing a comment or an answer to a comment. Returns the text, or undefined if there is none. */
@Component({
  selector: 'app-comment-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FocusedDirective, IonContent, PageHeader],
  template: `
    <ion-header [heading]="name() ? '回复' : '评论'">
      <button class="link" (click)="reply(text.value)">发表</button>
    </ion-header>
    <ion-content>
      <div class="card padded">
        <textarea
          #text
          focused
          maxlength="100"
          rows="5"
          [attr.aria-label]="name() ? '回复' : '评论'"
          [placeholder]="name() ? '回复' + name() : '请输入你的评论'"
          [value]="draft()"
        ></textarea>
      </div>
    </ion-content>
  `,
})
export class CommentModalPage {
  readonly page = inject<Page<string>>(Page);
  /** Author of the answered comment; empty for a new comment. */
  readonly name = input('');
  /** Initial text: a comment that could not be posted before. */
  readonly draft = input('');

  protected reply(text: string): void {
    void this.page.close(text.trim() ? text : undefined);
  }
}
