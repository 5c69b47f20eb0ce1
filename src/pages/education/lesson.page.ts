/*
 * Shows the subject, content and homework of one lesson, followed by the materials that belong to
 * it. The loads form a chain: the id input loads the lesson, and the id in the loaded lesson then
 * loads the materials. Tapping a material opens it on a page of its own.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import type { Reply } from '../../core/requests/api.service';
import { EducationService, RESOURCE_TYPES, type Id, type Material } from './education.service';

@Component({
  selector: 'app-lesson-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="查看详情" />
    <ion-content>
      @if (lesson.data(); as lesson) {
        <section class="card">
          <h2 class="block">课程详情</h2>
          <p class="block"><span class="soft">标题:</span> {{ lesson.subject }}</p>
          <p class="block"><span class="soft">内容:</span> {{ lesson.content }}</p>
          <p class="block"><span class="soft">作业:</span> {{ lesson.work }}</p>
        </section>
        <section class="card">
          <h2 class="block">教材列表</h2>
          @for (material of materials.data(); track material.id) {
            <button class="row opens" (click)="nav.push('LegalClassroomDetailPage', { id: material.id })">
              <span class="grow">
                {{ $index + 1 }}. {{ material.title }} <span class="type">({{ typeOf(material) }})</span>
              </span>
              @if (isMandatory(material)) {
                <span class="tag red">必讲</span>
              } @else {
                <span class="tag grey">选讲</span>
              }
            </button>
          } @empty {
            <app-load-state [of]="materials" />
          }
        </section>
      } @else {
        <app-load-state [of]="lesson" />
      }
    </ion-content>
  `,
  styles: `
    .type {
      white-space: nowrap;
    }
    p {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class LessonPage {
  readonly id = input.required<Id>();

  private readonly education = inject(EducationService);
  protected readonly nav = inject(NavService);

  protected readonly lesson = loaded(this.id, (id) => this.education.lesson(id));
  /**
   * Takes the id from the loaded lesson and not from the input, so the materials are requested
   * only once the lesson exists. Until then the id is undefined and the loader answers with an
   * empty list without a request. Nobody sees that list, because the template renders the
   * materials inside the branch for a loaded lesson.
   */
  protected readonly materials = loaded(
    () => this.lesson.data()?.id,
    async (id): Promise<Reply<Material[]>> =>
      id === undefined ? { ok: true, data: [] } : this.education.materials(id),
  );

  constructor() {
    // Covers the lesson alone. If the materials cannot be loaded, their load state appears within
    // the second card and the lesson stays visible.
    closeWhenRefused(this.lesson);
    preloadPages(() => ['LegalClassroomDetailPage']);
  }

  /**
   * A missing type and one that RESOURCE_TYPES does not list both get the label that IMAGETEXT
   * has.
   */
  protected typeOf({ contentCategory = '' }: Material): string {
    return RESOURCE_TYPES[contentCategory] ?? '图文';
  }

  /**
   * The value may be a number or a string, so it is compared as text: 1 and "1" are both
   * mandatory. A missing value becomes "undefined" and counts as optional.
   */
  protected isMandatory({ mustSpeek }: Material): boolean {
    return `${mustSpeek}` === '1';
  }
}
