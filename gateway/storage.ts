/*
 * Imitates an object store in memory and draws sample media on request. Files arrive by a form
 * upload, a single PUT or a multipart upload, and all end up in one map keyed by path, from which
 * the catch-all GET serves them. Parts of unfinished uploads wait in a second map until the
 * closing POST joins them. Both maps live in the feature's closure, so their contents are gone
 * after a restart.
 */
import { createHash, randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { encrypt, keys } from './cipher.ts';
import { drawDocument, drawIcon, drawPhoto, drawPlan, drawPortrait, tones } from './drawings.ts';
import { escape, pdf, workbook } from './documents.ts';
import { download, refuse, Reply, type Feature, type OpenCall } from './router.ts';
import { contentTypeOf } from './static.ts';

/** Also the base path of the service `storage`, because clients put the bucket's name before the path of a file. */
const BUCKET = 'storage';

/**
 * Read once while the module loads, so a missing clip stops the import rather than a later
 * request.
 */
const CLIP = readFileSync(new URL('./clip.mp4', import.meta.url));

/** Stores uploaded files. Serves these and the generated sample files. */
export const storage: Feature = ({ storage, upload, uploadOpen }, world) => {
  const files = new Map<string, Uint8Array>();
  // Maps an upload id to its parts, and these by part number to their bytes.
  const pendingUploads = new Map<string, Map<number, Uint8Array>>();

  upload.get('/v1/oss/encrypt/config', () =>
    encrypt(
      {
        type: 4,
        huaweiAccessKey: 'sample',
        huaweiSecretKey: 'sample',
        huaweiEndPoint: world.url,
        huaweiBucketName: BUCKET,
        huaweiDomain: `${world.url}/${BUCKET}`,
      },
      keys.uploadKey,
    ),
  );
  // sample credentials for a storage provider that the gateway doesn't imitate
  upload.get('/v1/oss/sts', () => ({
    AccessKeyID: 'sample',
    AccessKeySecret: 'sample',
    SecurityToken: 'sample',
    Bucket: BUCKET,
    Region: 'oss-cn-hangzhou',
    Expiration: Date.now() + 3_600_000,
  }));

  // the app uploads small files without a token
  uploadOpen.post('/v1/oss/upload', async ({ raw, headers }) => {
    // `Response` serves as the parser for the form. It needs the original content type, because
    // that holds the boundary between the form's fields. A body that can't be parsed becomes
    // undefined and leads to the same refusal as a missing file.
    const form = await new Response(new Uint8Array(raw), {
      headers: { 'Content-Type': headers['content-type'] ?? '' },
    })
      .formData()
      .catch(() => undefined);
    const file = form?.get('file');
    if (!(file instanceof File)) throw refuse(400, '请选择文件');
    // The random id keeps uploads with equal names apart. The map uses the plain path as its key;
    // only the returned URL is encoded.
    const path = `/public/upload/${randomUUID()}-${file.name}`;
    files.set(path, await file.bytes());
    return { url: `${world.url}/${BUCKET}${encodeURI(path)}`, fileSize: file.size };
  });

  // Turns a drawing into a reply. Without a drawing it throws a 404 reply, so the routes below can
  // pass on the result of a draw function unchecked.
  const drawing = (svg: string | undefined) => {
    if (!svg) throw new Reply('', {}, 404);
    return new Reply(svg, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600' });
  };
  storage.get('/icon/:colour/:name.svg', ({ params }) => drawing(drawIcon(params.name, params.colour)));
  storage.get('/photo/:caption.jpg', ({ params }) => drawing(drawPhoto(params.caption)));
  storage.get('/plan/:title.jpg', ({ params }) => drawing(drawPlan(params.title)));
  storage.get('/portrait/:name.jpg', ({ params }) => drawing(drawPortrait(params.name)));
  storage.get('/document/:title/:name.jpg', ({ params }) => drawing(drawDocument(params.title, params.name)));
  storage.get('/voice.wav', (call) => rangeOf(call, tones(2, [440])));
  // The length comes from the URL, so it is capped: a request for 5000 seconds gets 600.
  storage.get('/music/:seconds/:title.wav', (call) =>
    rangeOf(call, tones(Math.min(Number(call.params.seconds), 600), [262, 330, 392, 330])),
  );
  // With a processing parameter, the client wants a still picture of the clip instead of the video
  // itself.
  storage.get('/clip/:caption.mp4', (call) =>
    call.query['x-oss-process'] ? drawing(drawPhoto(call.params.caption)) : rangeOf(call, CLIP),
  );
  storage.get('/document/:title.xlsx', ({ path, params: { title } }) =>
    download(workbook([[title], ['检查项目', '结果']]), contentTypeOf(path), `${title}.xlsx`),
  );
  storage.get(
    '/document/:title.pdf',
    ({ path, params: { title } }) => new Reply(pdf(title), { 'Content-Type': contentTypeOf(path) }),
  );

  /** Returns the requested range of a file, or the whole file. Players request ranges to start early and to seek. */
  const rangeOf = ({ headers, path }: OpenCall, file: Uint8Array) => {
    const type = { 'Content-Type': contentTypeOf(path), 'Accept-Ranges': 'bytes' };
    // Matches a single range with a start, such as "bytes=0-99". Other forms, such as "bytes=-500"
    // or several ranges, leave `from` undefined and get the whole file.
    const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? [];
    if (from === undefined) return new Reply(file, type);
    // An open end becomes the last byte. For a file of 1000 bytes, "bytes=200-" gives the end 999
    // and the header "bytes 200-999/1000". `end` is inclusive but `subarray` excludes its end,
    // hence the `+ 1` below.
    const end = Math.min(Number(to || Infinity), file.length - 1);
    const range = `bytes ${from}-${end}/${file.length}`;
    return new Reply(file.subarray(Number(from), end + 1), { ...type, 'Content-Range': range }, 206);
  };
  storage.get('/*', (call) => {
    const file = files.get(call.path);
    if (!file) throw new Reply('<Error><Code>NoSuchKey</Code></Error>', { 'Content-Type': 'application/xml' }, 404);
    // the storage service can return a frame of a video as a picture
    return call.query['x-oss-process']?.startsWith('video/snapshot') ? drawing(drawPhoto('视频')) : rangeOf(call, file);
  });

  // Acknowledges stored bytes with their MD5 hash as a quoted ETag.
  const confirmation = (file: Uint8Array) =>
    new Reply('', { ETag: `"${createHash('md5').update(file).digest('hex')}"`, 'x-amz-request-id': randomUUID() });
  // Builds a flat XML document. Values are escaped, but element names are inserted as they are and
  // must be valid already.
  const xml = (name: string, fields: Record<string, string>) =>
    new Reply(
      `<?xml version="1.0" encoding="UTF-8"?><${name}>${Object.entries(fields)
        .map(([key, value]) => `<${key}>${escape(value)}</${key}>`)
        .join('')}</${name}>`,
      { 'Content-Type': 'application/xml' },
    );

  // Finds the parts of an unfinished upload. Completed and aborted uploads are gone from the map,
  // so their ids give a 404 too.
  const partsOf = (id: string | undefined) => {
    const pending = pendingUploads.get(id ?? '');
    if (pending) return pending;
    throw new Reply('<Error><Code>NoSuchUpload</Code></Error>', { 'Content-Type': 'application/xml' }, 404);
  };
  storage.put('/*', ({ path, query: { uploadId, partNumber }, raw }) => {
    // The part number becomes a numeric key for the later sort. A part that is sent again replaces
    // the earlier one.
    if (partNumber) partsOf(uploadId).set(Number(partNumber), raw);
    else files.set(path, raw);
    return confirmation(raw);
  });
  storage.post('/*', ({ path, query }) => {
    const key = path.slice(1);
    // Tests for the presence of the parameter, because it usually has an empty value.
    if ('uploads' in query) {
      const id = randomUUID();
      pendingUploads.set(id, new Map());
      return xml('InitiateMultipartUploadResult', { Bucket: BUCKET, Key: key, UploadId: id });
    }
    // Parts can arrive in any order. They are sorted as numbers, since a text sort would put part
    // 10 before part 2. An unknown upload id throws here, before a file is stored.
    const file = Buffer.concat([...partsOf(query['uploadId'])].sort(([a], [b]) => a - b).map(([, bytes]) => bytes));
    files.set(path, file);
    pendingUploads.delete(query['uploadId'] ?? '');
    const ETag = confirmation(file).headers['ETag'] ?? '';
    return xml('CompleteMultipartUploadResult', {
      Location: `${world.url}/${BUCKET}${path}`,
      Bucket: BUCKET,
      Key: key,
      ETag,
    });
  });
  // With an upload id this aborts the upload and keeps any file at the path. Deleting something
  // unknown also answers 204.
  storage.del('/*', ({ path, query: { uploadId } }) => {
    if (uploadId) pendingUploads.delete(uploadId);
    else files.delete(path);
    return new Reply('', {}, 204);
  });
};
