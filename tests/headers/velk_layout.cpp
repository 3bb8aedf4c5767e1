// Where tools that were built with older headers expect the members. Records with pointers differ
// from one platform to the next and are not listed.
#include "velk.h"

static_assert(sizeof(VELK_Connect_Req) == 152);
static_assert(offsetof(VELK_Connect_Req, baudrate) == 4);
static_assert(offsetof(VELK_Connect_Req, flowctrl) == 52);
static_assert(offsetof(VELK_Connect_Req, ms_connect_timeout) == 148);
static_assert(sizeof(VELK_Connect_Report) == 172);
static_assert(offsetof(VELK_Connect_Report, velk_ver_required_by_target) == 4);
static_assert(offsetof(VELK_ConnectByUSB_Req, ms_connect_timeout) == 96);
static_assert(sizeof(VELK_ConnectByUSB_Report) == 168);
static_assert(offsetof(VELK_ConnectInVELK_Req, baudrate) == 4);
static_assert(offsetof(VELK_ConnectInVELK_Req, flowctrl) == 48);
static_assert(offsetof(VELK_ConnectInVELK_Req, ms_connect_timeout) == 52);
static_assert(offsetof(VELK_ConnectInVELK_Ex_Req, escape) == 56);

static_assert(sizeof(VerInfo_Cnf) == 517);
static_assert(offsetof(VerInfo_Cnf, ECO_VER) == 64);
static_assert(offsetof(VerInfo_Cnf, DSP_FW) == 68);
static_assert(offsetof(VerInfo_Cnf, DSP_PATCH) == 132);
static_assert(offsetof(VerInfo_Cnf, SW_VER) == 196);
static_assert(offsetof(VerInfo_Cnf, HW_VER) == 260);
static_assert(offsetof(VerInfo_Cnf, MELODY_VER) == 324);
static_assert(offsetof(VerInfo_Cnf, SW_FLAVOR) == 388);
static_assert(offsetof(VerInfo_Cnf, SW_TIME) == 452);
static_assert(sizeof(ModemVerInfo_cnf) == 1536);
static_assert(sizeof(DBSignatureInfo_cnf) == 68);
static_assert(offsetof(DBSignatureInfo_cnf, m_db_signature) == 4);

static_assert(offsetof(RegRead_Cnf, status) == 2);
static_assert(offsetof(RegWrite_Req, value) == 4);
static_assert(offsetof(ADCMeaData_Req, Meacount) == 2);
static_assert(offsetof(ADCMeaData_Cnf, status) == 8 && sizeof(ADCMeaData_Cnf) == 12);

static_assert(sizeof(VelkLocalTime) == 7);
static_assert(sizeof(VelkRequiredVersion_Req) == 16 && sizeof(VelkRequiredVersion_Cnf) == 16);
static_assert(sizeof(VelkVpaVoltageList) == 2044);

static_assert(offsetof(VELK_FILE_OPERATION_GET_CONTENT_REQ, file_name) == 4);
static_assert(offsetof(VELK_FILE_OPERATION_GET_CONTENT_REQ, local_folder) == 132);

static_assert(sizeof(VELK_MD_Query_Result_T) == 4 && sizeof(VELK_MDTYPE_Switch_Param_T) == 4);

static_assert(sizeof(FAT_DiskInfo_T) == 16 && offsetof(FAT_DiskInfo_EX_T, TotalSize_low) == 16);
static_assert(offsetof(VELK_MISC_IMEI_SET_REQ_T, record_index) == 16);
static_assert(offsetof(VELK_MISC_IMEI_VALUE_T, svn) == 18);
static_assert(offsetof(VELK_MISC_ADC_FROM_EFUSE_T, i4ADCOffset) == 88);
static_assert(sizeof(VELK_MISC_EX_ERS_DATA_INFO) == 207);
static_assert(sizeof(BACKUP_RESULT_T) == 288 && offsetof(BACKUP_RESULT_T, imei) == 268);
