/*
 * Supplies a separate template with one fixed question, its author and an answer. The component
 * requests nothing: the texts are in `sample`, and the values that can change are the input
 * `answerOnly` and the signal `isfavo`. The class has no methods, so a reaction to a tap has to be
 * written in the template.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  chatbubbleOutline,
  createOutline,
  ellipsisHorizontal,
  heart,
  heartOutline,
  helpCircleOutline,
} from 'ionicons/icons';
import { SearchField } from '../../../components/lists/search-field.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { Named } from '../../../components/rows/named.component';
import { NavService } from '../../../core/navigation/nav.service';

// Runs once when the module loads, so the icons are registered before the page is first created.
addIcons({ chatbubbleOutline, createOutline, ellipsisHorizontal, heart, heartOutline, helpCircleOutline });

/** A sample topic of the planned community. Most buttons do nothing yet. */
@Component({
  selector: 'app-topic-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, IonIcon, Named, PageHeader, SearchField],
  templateUrl: './topic.page.html',
  styles: `
    .line {
      display: flex;
      align-items: center;
    }
    img {
      display: block;
      width: 100%;
      margin-top: var(--gap);
      border-radius: var(--round);
    }
    .answer {
      margin-top: var(--gap);
      padding: 0;
      text-align: start;
    }
  `,
})
export class TopicPage {
  readonly answerOnly = input(false);
  /**
   * Protected rather than private, because an Angular template can't read private members.
   */
  protected readonly nav = inject(NavService);
  /**
   * Starts as true for each new page, as nothing in this class stores a change.
   */
  protected readonly isfavo = signal(true);

  protected readonly sample = {
    question: '孩子第一次独自上学，要教会他哪些安全常识？',
    author: '望江家长',
    answer:
      '先陪孩子把路线走上几遍，告诉他在哪里过马路、遇到陌生人搭话怎么办；再让他记住家长的电话和学校的地址。头几天可以远远跟着，确认他都记住了。',
  };
}
