/*
 * Lists the sample announcements for two uses, told apart by `mine`: those the user received and
 * those the user wrote. The same rows serve both; `mine` decides which detail page they lead to.
 * The class holds just the state of the filter menus and exposes constants and helpers to the
 * template.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';
import { SearchField } from '../../../components/lists/search-field.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { NavService } from '../../../core/navigation/nav.service';
import { fixDate } from '../../../core/texts/times';
import { ANNOUNCEMENTS } from './announcements';

addIcons({ chevronForward });

/**
 * Each label equals the first of its options.
 */
const FILTERS = [
  { label: '2018年', options: ['2018年', '2017年', '2016年'] },
  { label: '全部', options: ['全部', '本校', '教育局'] },
];

/** Announcements to the user or, with `mine`, by the user. */
@Component({
  selector: 'app-announcement-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, IonIcon, PageHeader, SearchField],
  templateUrl: './announcement-list.page.html',
  styleUrl: './announcement-list.page.css',
})
export class AnnouncementListPage {
  readonly mine = input(false);

  protected readonly nav = inject(NavService);
  protected readonly filters = FILTERS;
  protected readonly dataArray = ANNOUNCEMENTS;
  /**
   * Templates can reach only members of the class, so the imported function needs a field.
   */
  protected readonly fixDate = fixDate;
  /**
   * Holds the filter object itself, so at most one filter is open at a time; undefined means none.
   */
  protected readonly openFilter = signal<(typeof FILTERS)[number] | undefined>(undefined);
  /**
   * Computed, because inputs don't have their bound values yet when the fields are initialized.
   */
  protected readonly detail = computed(() => (this.mine() ? 'AnnouncementMyDetailPage' : 'AnnouncementDetailPage'));
}
