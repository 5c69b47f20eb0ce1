/*
 * Shows one person of the directory in titled sections, followed by a card with the children if
 * the person is a parent. The kind of person supplies the title, the request url and the sections,
 * so the page itself knows nothing about single kinds. The person loads first, and the children
 * wait for that result. As long as there is no person, the load state fills the page.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Avatar } from '../../components/rows/avatar.component';
import { ChildrenService, type PatriarchStudent } from '../../core/school/children.service';
import { NamedPipe } from '../../pipes/named.pipe';
import { personKindOf } from './categories';
import type { Entry } from './category';
import { DirectoryService } from './directory.service';
import { Facts, type Fact } from './facts.component';
import { Gender } from './gender.component';

@Component({
  selector: 'app-directory-person-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, Facts, Gender, IonContent, LoadStateComponent, NamedPipe, PageHeader],
  template: `
    <ion-header [heading]="kind().title" />
    <ion-content>
      @if (person.data(); as data) {
        @for (section of kind().sections(data); track section.title) {
          <section class="card">
            <h2>{{ section.title }}</h2>
            @if ($first) {
              <div class="row head">
                <app-avatar [src]="data.photo" />
                <span class="grow">
                  <strong>{{ data.name | named }}</strong>
                  @for (line of kind().linesUnderName?.(data); track $index) {
                    <span class="soft">{{ line }}</span>
                  }
                </span>
                <app-gender [of]="data.gender" />
              </div>
            }
            <app-facts [facts]="section.facts" />
          </section>
        }
        @if (children.data()?.length || children.message()) {
          <section class="card">
            <h2>孩子信息</h2>
            @for (child of children.data(); track child) {
              <h3 class="soft">孩子{{ $index + 1 }}</h3>
              <app-facts [facts]="factsOf(child)" />
            } @empty {
              <app-load-state [of]="children" />
            }
          </section>
        }
      } @else {
        <app-load-state [of]="person" />
      }
    </ion-content>
  `,
  styles: `
    h2 {
      padding: 12px var(--edge) 4px;
      font-size: var(--normal);
      font-weight: 600;
    }
    h3 {
      padding: 10px var(--edge) 4px;
    }
    .head app-avatar {
      font-size: 26px;
    }
    .head strong {
      display: block;
      font-size: 20px;
    }
    .head .soft {
      margin-inline-end: var(--gap);
    }
  `,
})
export class DirectoryPersonPage {
  /**
   * The bound value is turned into a kind object by the transform. Its linesUnderName is optional,
   * so a kind without it shows just the name beside the photo.
   */
  readonly kind = input.required({ transform: personKindOf });
  readonly id = input('');
  /** Only set for parents: the tapped search result, with the `userId` for loading the parent's children. */
  readonly data = input<Entry>();

  private readonly directory = inject(DirectoryService);
  private readonly family = inject(ChildrenService);

  /**
   * The id of a passed entry wins over the id input. The input counts only when there is no entry
   * or the entry has no id.
   */
  protected readonly person = loaded(
    () => this.data()?.id ?? this.id(),
    (id) => this.directory.person(this.kind().url, id),
  );
  /**
   * Reading person.data() first holds the request back until the person is there. Without a userId
   * the loader answers with an empty list and sends nothing, and the template then leaves out the
   * whole children card, because it needs a non-empty list or a message.
   */
  protected readonly children = loaded(
    () => (this.person.data() ? this.data()?.userId : undefined),
    async (parent) => (parent ? this.family.childrenOf(parent) : { ok: true, data: [] }),
  );

  constructor() {
    // Only the person is handed over here. A message from loading the children appears inside
    // their card instead, and the person stays readable.
    closeWhenRefused(this.person);
  }

  /**
   * Builds the rows of one child as tuples of label and value. The gender is the third element of
   * the name row, not a row of its own.
   */
  protected factsOf({ name, gender, className, studentId }: PatriarchStudent): Fact[] {
    return [
      ['姓名：', name, gender],
      ['班级：', className],
      ['学号：', studentId],
    ];
  }
}
