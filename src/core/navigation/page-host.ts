import {
  ApplicationRef,
  EnvironmentInjector,
  Injectable,
  Injector,
  afterNextRender,
  createComponent,
  effect,
  inject,
  reflectComponentType,
  untracked,
  type ComponentRef,
  type StaticProvider,
} from '@angular/core';
import type { FrameworkDelegate } from '@ionic/core';
import { Page } from './page';

/** The fields that filter lists. */
const FILTERS = '[type=search], [type=date], [type=month]';
/** Buttons that change a form, and emit no `input` events. */
const ANSWERS = '[role=switch], [answer]';

/** Creates and destroys the Angular components of the pages that Ionic displays. */
@Injectable({ providedIn: 'root' })
export class PageHost implements FrameworkDelegate {
  private readonly app = inject(ApplicationRef);
  private readonly environment = inject(EnvironmentInjector);
  private readonly attached = new Map<Element, { page: Page; component: ComponentRef<unknown> }>();

  /** Called for every removed page, also after a swipe. */
  onRemoved?: (page: Page) => void;
  /** Returns the providers of the page's own services. */
  providersOf: (page: Page) => StaticProvider[] = () => [];

  async attachViewToDom(
    container: HTMLElement,
    page: Page,
    _props: unknown,
    classes: string[] = [],
  ): Promise<HTMLElement> {
    const injector = Injector.create({
      providers: [{ provide: Page, useValue: page }, ...this.providersOf(page)],
      parent: this.environment,
    });
    const component = createComponent(page.type, {
      environmentInjector: this.environment,
      elementInjector: injector,
    });
    component.onDestroy(() => injector.destroy());
    for (const { propName } of reflectComponentType(page.type)?.inputs ?? []) {
      if (page.params[propName] !== undefined) component.setInput(propName, page.params[propName]);
    }
    const element = component.location.nativeElement as HTMLElement;
    element.classList.add(...classes);
    // Ionic doesn't hide a page that is inserted below another page.
    if (page.layer === 'stack' && !page.shown()) {
      element.classList.add('ion-page-hidden');
      element.setAttribute('aria-hidden', 'true');
    }
    container.appendChild(element);
    this.app.attachView(component.hostView);
    try {
      component.changeDetectorRef.detectChanges();
    } catch (error) {
      component.destroy();
      throw error;
    }
    this.attached.set(element, { page, component });
    element.addEventListener('input', ({ target }) => {
      if (!(target as Element).matches(FILTERS)) page.hasInput.set(true);
    });
    element.addEventListener('click', ({ target }) => {
      if ((target as Element).closest(ANSWERS)) page.hasInput.set(true);
    });
    this.blockInput(page, component);
    return element;
  }

  /**
   * Blocks input while the page sends its form or closes, because such input would be lost. `ion-content` itself isn't
   * inert, so that the page still scrolls. After a request, the focus returns to the same element: the keyboard stays
   * open, and screen readers keep their place.
   */
  private blockInput(page: Page, { injector, location }: ComponentRef<unknown>): void {
    const element = location.nativeElement as HTMLElement;
    let focused: HTMLElement | null = null;
    const returnFocus = () => {
      if (page.shown() && document.activeElement === document.body) focused?.focus({ preventScroll: true });
      focused = null;
    };
    effect(
      () => {
        const inert = page.inputBlocked();
        const isBusy = inert || page.sending() !== '';
        if (isBusy) focused = element.querySelector<HTMLElement>(':focus') ?? focused;
        for (const part of element.querySelectorAll<HTMLElement>('ion-content > *, ion-footer')) part.inert = inert;
        // The button that sent the request is disabled until the next rendering.
        if (!isBusy) untracked(() => afterNextRender(returnFocus, { injector }));
      },
      { injector },
    );
  }

  async removeViewFromDom(_container: unknown, element: HTMLElement): Promise<void> {
    const removed = this.attached.get(element);
    if (!removed) return;
    this.attached.delete(element);
    removed.component.destroy();
    this.onRemoved?.(removed.page);
  }
}
