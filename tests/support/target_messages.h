// What a target's own message database tells about memory dumps, its database key and its versions.
//
// Three generations of targets dump memory differently; TARGET_GENERATION is 90, 91 or 92. Platform
// values and logical ids stand in target_platform.xml.
#include <cstdint>

namespace target {

enum module_type : uint32_t { MOD_DHL_READER = 3, MOD_DHL = 5 };

enum sap_type : uint32_t { INVALID_SAP = 0 };

enum msg_type : uint32_t {
  MSG_ID_DHL_IND_QUERY_MEMORY_RANGE = 700,
  MSG_ID_DHL_IND_READ_MEMORY_REPORT = 701,
  MSG_ID_DHL_IND_SWLA_QUERY_HEADER_REPORT = 702,
};

enum dhl_command_type : uint8_t {
  DHL_CMD_QUERY_MEMORY_RANGE = 0x31,
  DHL_CMD_READ_MEMORY_ADDR = 0x32,
  DHL_CMD_SWLA_QUERY_HEADER = 0x33,
};

#if TARGET_GENERATION == 90
enum dhl_protocol_info : uint8_t { DHL_PROTOCOL_V1 = 0 };
#elif TARGET_GENERATION == 91
enum dhl_protocol_info : uint8_t { SYSTEM_MONITOR_V2 = 0 };
#else
enum dhl_protocol_info : uint8_t { SYSTEM_MONITOR_V3 = 0, DHL_HEADER_CHECKSUM = 1 };
#endif

// Its names are those of the memory types. What follows "__size__" is no part of one.
enum class tst_mem_type_string_enum : uint8_t {
  sys_mem = 0,
  dsp_mem__size__4096 = 1,
#if TARGET_GENERATION == 92
  md_swla = 2,
  core1_swla = 3,
#else
  swla = 2,
  slave_swla = 3,
#endif
};

#if TARGET_GENERATION == 91
enum class E_DHL_SWLA_DUMP_FOR_KLV : uint8_t { swla, slave_swla };
#elif TARGET_GENERATION == 92
enum class E_DHL_SWLA_DUMP_FOR_KLV : uint8_t { md_swla, core1_swla };
#endif

struct dhl_primitive_header_struct {
  uint32_t src_mod_id;
  uint32_t dest_mod_id;
  uint32_t sap_id;
  uint32_t msg_id;
  uint16_t local_len;
  uint16_t peer_len;
  uint32_t local_addr;
  uint32_t peer_addr;
};

// The size of a command is that of the type with its name.
typedef struct dhl_cmd_query_memory_range_struct {
  uint8_t reserved;
} dhl_cmd_query_memory_range_struct;

typedef struct dhl_cmd_swla_query_header_struct {
#if TARGET_GENERATION == 90
  uint8_t reserved;
#else
  uint32_t dhl_memory_type;
#endif
} dhl_cmd_swla_query_header_struct;

typedef struct dhl_cmd_read_memory_addr_struct {
  uint32_t address;
  uint32_t length;
  uint32_t chunk_size;
  uint32_t mem_type;
  uint8_t access_type;
  uint8_t token;
  uint8_t reserved;
} dhl_cmd_read_memory_addr_struct;

struct dhl_ind_query_memory_range_struct {
  uint32_t mem_type_num;
#if TARGET_GENERATION != 90
  uint8_t last;
#endif
};

struct dhl_ind_read_memory_report_struct {
  uint8_t token;
  uint32_t address;
  uint32_t length;
  uint32_t mem_type;
};

struct dhl_ind_swla_query_header_report_struct {
#if TARGET_GENERATION == 92
  uint32_t swla_header_len;
#else
  uint32_t main_desc_len;
  uint32_t addon_desc_len;
  uint32_t init_blk_len;
#endif
};

// The database key stands in the names, eight bytes in each.
enum NVRAM_DB_Key_enum_t : uint8_t {
  NVRAM_DB_KEY_0x01_0x23_0x45_0x67_0x89_0xAB_0xCD_0xEF = 0,
  NVRAM_DB_KEY_0xFE_0xDC_0xBA_0x98_0x76_0x54_0x32_0x10 = 1,
  NVRAM_DB_KEY_LAST_Enum_Idx = 2,
};

struct nvram_sample_struct {
  int16_t gain[4];
  uint32_t serial;
};

}  // namespace target
