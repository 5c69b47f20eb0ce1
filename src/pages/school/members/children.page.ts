/*
 * Lists the children bound to the user's account, in the reverse of the order in which they
 * arrive. The template draws `childrens`, derived from `list`, while the load state watches `list`
 * itself. Opening a child leads to its detail page, whose result decides whether the list is
 * loaded again.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Named } from '../../../components/rows/named.component';
import { NavService } from '../../../core/navigation/nav.service';
import { formatTime } from '../../../core/texts/days';
import { BindingService, type ChildStudent } from './binding.service';

@Component({
  selector: 'app-children-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, Named, PageHeader],
  template: `
    <ion-header heading="我的孩子" />
    <ion-content>
      <div class="card">
        @for (child of childrens(); track child.id) {
          <button class="row opens" (click)="pushDetail(child)">
            <app-named [name]="child.name">{{ child.schoolName }}<br />{{ convertDate(child) }}</app-named>
          </button>
        } @empty {
          <app-load-state [of]="list" [empty]="'您还没有绑定孩子的账号\\n请联系孩子的班主任进行绑定'" />
        }
      </div>
    </ion-content>
  `,
})
export class ChildrenPage {
  private readonly nav = inject(NavService);
  private readonly bindings = inject(BindingService);

  protected readonly list = loaded(
    () => undefined,
    () => this.bindings.children(),
  );
  /**
   * `toReversed` makes a copy, so the loaded data keeps its order. Before any data arrives the
   * result is an empty array, which lets the template show the load state.
   */
  protected readonly childrens = computed(() => this.list.data()?.toReversed() ?? []);

  protected async pushDetail(child: ChildStudent): Promise<void> {
    // `ChildrenDetailPage` closes with "refresh" after a removal. Without a truthy result nothing
    // has changed, so no request is sent.
    if (await this.nav.open('ChildrenDetailPage', { children: child })) await this.list.reload();
  }

  protected convertDate({ entranceTime }: ChildStudent): string {
    // A year of entry stored as 0 or as empty text counts as missing. If formatting gives no text,
    // the row says that the year isn't filled in.
    return formatTime(entranceTime || undefined, 'yyyy年') || '未填写入学年份';
  }
}
