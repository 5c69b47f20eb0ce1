import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { Option } from '../../components/fields/field';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { sameId } from '../../core/texts/texts';
import { NamedPipe } from '../../pipes/named.pipe';
import { SafetyTopicService } from './safety-topic.service';

const MAX_TOPICS = 3;

/** Lets the user choose the topics of a safety record. Going back keeps the old choice. */
@Component({
  selector: 'app-safety-topic-select-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, NamedPipe, PageHeader],
  template: `
    <ion-header heading="选择主题">
      @if (selected().length) {
        <button class="link" (click)="confirm()">确定</button>
      }
    </ion-header>
    <ion-content>
      <div class="card">
        @for (topic of topics(); track topic.id) {
          <label class="row">
            <span class="grow">{{ topic.name | named }}</span>
            <input type="checkbox" [checked]="isChecked(topic)" (change)="toggle(topic)" />
          </label>
        } @empty {
          <app-load-state [of]="list" />
        }
      </div>
    </ion-content>
  `,
})
export class SafetyTopicSelectPage {
  readonly page = inject<Page<Option[]>>(Page);
  /** The preselected topics, despite the name. */
  readonly area = input<readonly Option[]>([]);

  private readonly service = inject(SafetyTopicService);
  private readonly util = inject(UtilService);
  protected readonly list = loaded(
    () => undefined,
    () => this.service.topics(),
  );
  /** The school's topics, and the record's topics that the school has removed. */
  protected readonly topics = computed(() => {
    const topics = this.list.data();
    return topics && [...topics, ...removedFrom(topics, this.area())];
  });
  protected readonly selected = linkedSignal(() => [...this.area()]);

  protected isChecked({ id }: Option): boolean {
    return this.selected().some((topic) => sameId(topic.id, id));
  }

  protected toggle(topic: Option): void {
    const others = this.selected().filter(({ id }) => !sameId(id, topic.id));
    this.selected.set(this.isChecked(topic) ? others : [...others, topic]);
  }

  protected confirm(): void {
    if (this.selected().length > MAX_TOPICS) return this.util.presentToast(`最多只能选择${MAX_TOPICS}个主题`);
    const withCurrentName = (topic: Option) => this.topics()?.find(({ id }) => sameId(id, topic.id)) ?? topic;
    void this.page.close(this.selected().map(withCurrentName));
  }
}

/**
 * Returns the chosen topics that the school has removed, with corrected names. The names in `chosen` can be wrong,
 * because the form gets them by splitting one text at "、". This function restores the text, and finds the names of
 * removed topics between those of current topics, which are known.
 */
function removedFrom(topics: readonly Option[], chosen: readonly Option[]): Option[] {
  const listed = chosen.map(({ id }) => topics.find((topic) => sameId(topic.id, id)));
  const parts = listed.map((topic) => (topic ? `${topic.name}`.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&') : '(.+?)'));
  const names = new RegExp(`^${parts.join('、')}$`).exec(chosen.map(({ name }) => name).join('、'))?.slice(1);
  return chosen
    .filter((_, index) => !listed[index])
    .map(({ id, name }, index) => ({ id, name: names?.[index] ?? name }));
}
