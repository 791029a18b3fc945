/** The first words of stored file names tell what a file is. */
export const UploadCode = { PROJECT_COVER: '2001', PROJECT_RESOURCE: '2002' } as const;
export type UploadCode = (typeof UploadCode)[keyof typeof UploadCode];

export const UploadStatus = { SUCCESS: 1, FAIL: 0 } as const;
export type UploadStatus = (typeof UploadStatus)[keyof typeof UploadStatus];

/** How everybody recognises a cancelled upload. */
export const CANCEL_MESSAGE = 'cancel request';

export const TOKEN_TIMEOUT = 20_000;
/** One token request serves this many files. */
export const BATCH_SIZE = 40;
/** In the whole page, whoever uploads. */
export const MAX_RUNNING_UPLOADS = 6;
export const UPLOAD_PROJECT_NAME = 'tavlon_4';

/** By the name of an Aliyun bucket: where its files are downloaded, and where they are without delay. */
export const aliyun_hosts: Record<string, { download: string; real_time: string }> = {
  'static-velmora': {
    download: 'https://static-backup.tavlon.example',
    real_time: 'https://static-direct.tavlon.example',
  },
  'ocean-velmora': {
    download: 'https://ocean-backup.tavlon.example',
    real_time: 'https://ocean-direct.tavlon.example',
  },
  'dev-static-velmora': {
    download: 'https://dev-static-backup.tavlon.example',
    real_time: 'https://dev-static-direct.tavlon.example',
  },
  'dev-ocean-velmora': {
    download: 'https://dev-ocean-backup.tavlon.example',
    real_time: 'https://dev-ocean-direct.tavlon.example',
  },
};

/** By region. */
export const qiniu_upload_hosts: Record<string, string> = {
  hd: 'upload-hd.tavlon.example',
  hn: 'upload-hn.tavlon.example',
  as0: 'upload-as0.tavlon.example',
};

/** By the name of a Qiniu bucket: where its files are without delay. */
export const qiniu_real_time_hosts: Record<string, string> = {
  'static-hn': 'https://static-hn.tavlon.example',
  'ocean-hn': 'https://ocean-hn.tavlon.example',
};
