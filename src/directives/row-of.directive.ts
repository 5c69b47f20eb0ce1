import { Directive, TemplateRef, inject, input, type Signal } from '@angular/core';

/** The template for one row of a list. Gives `danger` the type of a row: `<ng-template [rowOf]="list" let-danger>`. */
@Directive({ selector: 'ng-template[rowOf]', exportAs: 'rowOf' })
export class RowOf<T, L extends { readonly rows: Signal<T[]> } = { readonly rows: Signal<T[]> }> {
  readonly rowOf = input.required<L & { readonly rows: Signal<T[]> }>();
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T, L extends { readonly rows: Signal<T[]> }>(
    _row: RowOf<T, L>,
    _context: unknown,
  ): _context is { $implicit: T } {
    return true;
  }
}
