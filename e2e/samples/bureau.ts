const ledger = {
  id: 'inspection-3-table-1',
  domain: 'primary',
  checkLedgerName: '消防安全自查表',
  reportState: 'REPORTED',
  attachmentState: 'FALLBACK',
  attachmentUrl: 'http://127.0.0.1:1/盖章.jpg,http://127.0.0.1:1/清单.xlsx',
};

/** `BureauCheckPage` and `BureauViewPage` have no samples: samples are plain data and can't contain a `CheckTable`. */
export const inspections: Record<string, object> = {
  BureauTaskPage: { id: 'inspection-3' },
  BureauDetailPage: { id: 'inspection-3-table-1' },
  BureauAttachmentListPage: { data: ledger },
  BureauAttachmentPage: { data: ledger },
};
