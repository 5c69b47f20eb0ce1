/*
 * Shows the papers of one guard: both sides of the identity card and the work certificate. It
 * makes no request; everything comes from the guard object that the list page passes along.
 * `papers` arranges the picture addresses into titled sections, and the template turns each into a
 * thumbnail button that opens a preview.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PreviewService } from '../../components/media/preview.service';
import { ThumbnailComponent } from '../../components/media/thumbnail.component';
import { PageHeader } from '../../components/page/page-header.component';
import { PeopleGuard } from './people-guard.component';
import type { Guard } from './precaution.service';

/**
 * A picture without a `url` keeps its button, but it is disabled and its label ends in 未上传. For a
 * missing front side the label reads （正面）未上传. The disabled state is also what justifies
 * `paper.url!` in the click handler.
 */
@Component({
  selector: 'app-people-papers-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, PeopleGuard, ThumbnailComponent],
  template: `
    <ion-header heading="保安从业资质" />
    <ion-content>
      <article class="card">
        <app-people-guard [guard]="data()" toast="正在拨打电话" />
        @if (data().post) {
          <p class="row">{{ data().post }}</p>
        }
      </article>
      @for (section of papers(); track section.title) {
        <section class="card padded">
          <h2>{{ section.title }}</h2>
          @for (paper of section.pictures; track $index) {
            @let label = paper.url ? paper.label : paper.label + '未上传';
            <button
              [disabled]="!paper.url"
              [attr.aria-label]="section.title + label"
              (click)="preview.show([paper.url!])"
            >
              <app-thumbnail [url]="paper.url" />
              {{ label }}
            </button>
          }
        </section>
      }
    </ion-content>
  `,
  styles: `
    h2 {
      font-weight: 600;
    }
    p.row {
      border-top: 1px solid var(--line);
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--gap);
      width: 100%;
      margin-top: var(--gap);
      padding: 0;
      white-space: nowrap;
    }
    button:disabled {
      background: none;
    }
    app-thumbnail {
      flex: 0 1 220px;
      aspect-ratio: 1.6;
    }
  `,
})
export class PeoplePapersPage {
  /**
   * `show` takes a list, but each button passes only its own picture.
   */
  protected readonly preview = inject(PreviewService);

  /**
   * With the default empty guard the page still renders, with all three papers marked as not
   * uploaded.
   */
  readonly data = input<Guard>({});

  protected readonly papers = computed(() => {
    // Any of these can be undefined, and the entry is kept so that the user sees which paper is
    // absent.
    const { idFrontUrl, idRearUrl, certificationUrl } = this.data();
    // Titles must differ, because the template tracks sections by them. The certificate has an
    // empty label, since its section title already names it.
    return [
      {
        title: '身份证信息',
        pictures: [
          { url: idFrontUrl, label: '（正面）' },
          { url: idRearUrl, label: '（反面）' },
        ],
      },
      { title: '安保员上岗证', pictures: [{ url: certificationUrl, label: '' }] },
    ];
  });
}
