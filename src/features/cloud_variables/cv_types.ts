import type { CVType } from '#cloud_data';

export const cv_icons: Record<CVType, string> = {
  public: '#iconicon_gongyouyun',
  private: '#iconicon_siyouyunbianliang',
  public_list: '#iconicon_yunliebiao1',
};

/** The name of a usage report: "云变量-创建". */
export const cv_report = (type: CVType, action: string) => `${type === 'public_list' ? '云列表' : '云变量'}-${action}`;
