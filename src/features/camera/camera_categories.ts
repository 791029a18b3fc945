import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    camera: boolean;
    cognitive: boolean;
  }
}

export const camera_categories: Record<string, Category> = {
  camera: {
    report: 'AR',
    message: 'camera',
    colour: 'CAMERA_HUE',
    icon: 'iconicon_VR',
    flyout: 'CAMERA',
    shown_by: 'camera',
    place: 110,
    help_page: 'oupnwx',
    has_large_images: true,
    online_blocks: ['turn_on_the_qrcode_camera', 'display_recognition_result', 'get_recognition_result'],
    blocks: [
      ['set_camera_status', 'set_camera_opcity', 'get_camera_data'],
      ['turn_on_the_qrcode_camera', 'display_recognition_result', 'get_recognition_result'],
    ],
  },
  cognitive: {
    report: '认知',
    message: 'cognitive',
    colour: 'AI_COGNITIVE_HUE',
    icon: 'iconicon_tihu',
    flyout: 'COGNITIVE',
    shown_by: 'cognitive',
    place: 100,
    help_page: 'fh2wld',
    has_large_images: true,
    online_only: true,
    blocks: [
      ['capture_or_upload_face_pic', 'get_face_age'],
      ['get_emotion_result', 'get_emotion'],
      ['get_face_shape_result', 'get_face_shape'],
      ['get_gender', 'get_glasses'],
    ],
  },
};

export const camera_help = {
  set_camera_status: '打开或关闭摄像头',
  set_camera_opcity: '设置摄像头画面的透明度',
  get_camera_data: '获取摄像头画面中指定位置的运动快慢或方向',
  turn_on_the_qrcode_camera: '打开摄像头，扫描二维码',
  display_recognition_result: '显示二维码的扫描结果，关闭后继续执行后续指令',
  get_recognition_result: '获取二维码的识别结果',
  capture_or_upload_face_pic: '拍摄或上传一张照片，用来识别人脸',
  get_face_age: '获取识别出的年龄',
  get_emotion_result: '获取识别出的表情',
  get_emotion: '布尔类积木，判断识别出的表情是否为指定的表情',
  get_face_shape_result: '获取识别出的脸型',
  get_face_shape: '布尔类积木，判断识别出的脸型是否为指定的脸型',
  get_gender: '布尔类积木，判断识别出的性别是否为指定的性别',
  get_glasses: '布尔类积木，判断照片里的人是否戴着墨镜、普通眼镜，或者没戴眼镜',
};
