import { Directive, TemplateRef, inject, input, type Signal } from '@angular/core';

/**
 * Marks the template for one row of a list. In `<ng-template [rowOf]="list" let-danger>`, the variable `danger` has the
 * type of the rows in `list`.
 */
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
