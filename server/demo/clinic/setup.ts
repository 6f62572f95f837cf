/*
 * Gives `setup` two clinic settings and the pages for registrations, bookings and guidance to try,
 * each path under its label.
 */
import { setup } from '../../setup'

/**
 * The two settings differ in type, one a text and the other a number; keep that when changing
 * them.
 */
export default setup({
  config: { outpatient_style: '2', prescription_disease: 1 },
  toTry: {
    门诊挂号: '/outpatient/department/department',
    按日期挂号: '/outpatient/index/index',
    我的挂号: '/outpatient/orderList/orderList',
    预约服务: '/serviceProject/serviceList/serviceList',
    我的服务预约: '/serviceProject/orderList/orderList',
    在线挂号: '/onlineregistration/index/index',
    我的在线挂号: '/onlineregistration/registrationlist/registrationlist',
    医生列表: '/onlineregistration/doctorList/index',
    预约看牙: '/onlineregistration/appointment/appointment',
    我的看牙预约: '/onlineregistration/appointmentlist/appointmentlist',
    就医指南: '/other/medicalGuide/index',
    AI云诊: '/other/diagnosis/index',
  },
})
