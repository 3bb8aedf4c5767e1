// Installs keys in a phone. None of them shows in a trace. VELK_FILE_ERROR when a file can't be
// read.
#ifndef SP_VELK_KEYS_H
#define SP_VELK_KEYS_H

#include "velk/types.h"

typedef struct ATTESTATIONKEY_INSTALL_SET_CNF {
  uint32_t result;
} ATTESTATIONKEY_INSTALL_SET_CNF;

typedef struct DRMKEY_INSTALL_SET_CNF {
  uint32_t result;
} DRMKEY_INSTALL_SET_CNF;

// The time-out is for each block of 1984 bytes; those that were sent before a failure stay in the
// phone. `cnf` isn't written and may be null: the result that the phone gives each block is in the
// trace.
VELK_API VELK_RESULT SP_VELK_AttestationKey_Install_Set(unsigned ms_timeout, const char* key_file,
                                                        ATTESTATIONKEY_INSTALL_SET_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_AttestationKey_Install_Set_r(int handle, unsigned ms_timeout,
                                                          const char* key_file,
                                                          ATTESTATIONKEY_INSTALL_SET_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Install_Set(unsigned ms_timeout, const char* key_file,
                                                DRMKEY_INSTALL_SET_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Install_Set_r(int handle, unsigned ms_timeout,
                                                  const char* key_file,
                                                  DRMKEY_INSTALL_SET_CNF* cnf);

typedef struct HDCP_INSTALL_CNF {
  uint32_t install_result;
} HDCP_INSTALL_CNF;

// The files have just 572 and 16 bytes.
VELK_API VELK_RESULT SP_VELK_HDCP_Install(unsigned ms_timeout, const char* data_file,
                                          const char* cek_file, HDCP_INSTALL_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_HDCP_Install_r(int handle, unsigned ms_timeout, const char* data_file,
                                            const char* cek_file, HDCP_INSTALL_CNF* cnf);

typedef struct DRMKEY_QUERY_REQ {
  uint32_t req;
} DRMKEY_QUERY_REQ;

typedef struct DRMKEY_INSTALL_QUERY_CNF {
  uint32_t keycount;
  uint32_t keytype[512];  // all are written, whatever the count
} DRMKEY_INSTALL_QUERY_CNF;

typedef struct DRMKEY_WRITE_MCID_REQ {
  int32_t keylength;  // up to 128
  uint8_t content[128] VELK_SECRET;
} DRMKEY_WRITE_MCID_REQ;

typedef struct DRMKEY_WRITE_MCID_CNF {
  uint32_t result;
} DRMKEY_WRITE_MCID_CNF;

typedef struct DRMKEY_READ_MCID_CNF {
  uint32_t keylength;
  uint8_t content[128] VELK_COUNTED_BY(keylength) VELK_SECRET;
} DRMKEY_READ_MCID_CNF;

// Which DRM keys are installed.
VELK_API VELK_RESULT SP_VELK_DRMKey_Install_Query(unsigned ms_timeout, const DRMKEY_QUERY_REQ* req,
                                                  DRMKEY_INSTALL_QUERY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Install_Query_r(int handle, unsigned ms_timeout,
                                                    const DRMKEY_QUERY_REQ* req,
                                                    DRMKEY_INSTALL_QUERY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Write_MCID(unsigned ms_timeout,
                                               const DRMKEY_WRITE_MCID_REQ* req,
                                               DRMKEY_WRITE_MCID_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Write_MCID_r(int handle, unsigned ms_timeout,
                                                 const DRMKEY_WRITE_MCID_REQ* req,
                                                 DRMKEY_WRITE_MCID_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Read_MCID(unsigned ms_timeout, const DRMKEY_QUERY_REQ* req,
                                              DRMKEY_READ_MCID_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_DRMKey_Read_MCID_r(int handle, unsigned ms_timeout,
                                                const DRMKEY_QUERY_REQ* req,
                                                DRMKEY_READ_MCID_CNF* cnf);

#endif
