/*
 * Runs the console page, which itself holds only the selected tab and the music list. The zones,
 * targets and running broadcast live in the `Loudspeakers` instance that the school's broadcast
 * pages share. Creating the page makes that instance read the zones again and look for a broadcast
 * that is still running; destroying it resets the shared `allSchool`.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { Page } from '../../core/navigation/page';
import { BroadcastService } from './broadcast.service';
import { Loudspeakers } from './loudspeakers';
import { OnAir } from './on-air.component';
import { BroadcastPieces } from './pieces.component';
import { PreviewNotice } from './preview.component';
import { BroadcastRecordings } from './recordings.component';
import { BroadcastTalk } from './talk.component';
import { ZoneStrip } from './zone-strip.component';

const TABS = [{ label: '校园广播' }, { label: '广播讲话' }, { label: '我的录音' }] as const;

/** The console for the loudspeakers of a school. */
@Component({
  selector: 'app-broadcast-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BroadcastPieces,
    BroadcastRecordings,
    BroadcastTalk,
    IonContent,
    IonFooter,
    LoadStateComponent,
    OnAir,
    PageHeader,
    PreviewNotice,
    Tabs,
    ZoneStrip,
  ],
  templateUrl: './console.page.html',
  styleUrl: './console.page.css',
})
export class BroadcastPage {
  private readonly service = inject(BroadcastService);
  private readonly page = inject(Page);
  private readonly util = inject(UtilService);
  protected readonly speakers = inject(Loudspeakers);

  protected readonly tabs = TABS;
  protected readonly tab = signal<(typeof TABS)[number]>(TABS[0]);
  /**
   * The music comes from the business platform, so it can load even if the sign-in to the
   * broadcast server fails.
   */
  protected readonly music = loaded(
    () => undefined,
    () => this.service.music(),
  );

  constructor() {
    preloadPages(() => ['BroadcastRegionPage']);
    // The constructor can't wait for the reply, which may take a permission question, a sign-in
    // and a request. The page can be closed by then, and a message about its zones would appear
    // out of place.
    void this.speakers.prepareConsole().then((reply) => {
      if (!reply.ok && this.page.isOpen()) this.util.presentToast(reply.message);
    });
    // A `BroadcastPage` below this one shares `allSchool`, and would otherwise take over the user's choice.
    inject(DestroyRef).onDestroy(() => this.speakers.allSchool.set(false));
  }
}
