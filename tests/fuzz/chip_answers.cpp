// What a chip answers while it is connected, flashed and asked: its boot ROM first, then the
// download agent. The first byte chooses the conversation, the others are all that the chip says.
#include <algorithm>

#include "BurnkitLib/agent/queries.h"
#include "BurnkitLib/agent/unexported.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/session.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/secure_files.h"
#include "support/scratch_folder.h"

using namespace burnkit;
namespace chip = simulator::chip;

namespace {

const std::string kImage = chip::Signing{}.Bytes(chip::Image(9000));
const std::string kPreloader = chip::Preloader{.emi_version = 0, .emi_records = {}}.Bytes();

chip::Options WithAgent() { return {.stage = chip::Stage::kAgent}; }
chip::Options WithNand() {
  return {.emmc_status = S_DA_EMMC_FLASH_NOT_FOUND, .nand_ids = {0xEC, 0xA1}};
}
chip::Options WithNor() {
  std::vector<uint64_t> blocks{0x1000, 0x1000, 0x2000, 0xC000};
  blocks.resize(35, 0x10000);
  return {.emmc_status = S_DA_EMMC_FLASH_NOT_FOUND, .nor_blocks = blocks};
}

// Finds every signature right.
class Credulous : public Auth_Wrapper {
 public:
  void Auth_Init_Key(std::span<const uint8_t>, std::span<const uint8_t>) override {}
  int Auth_Hash(std::span<const uint8_t>, std::span<uint8_t>) override { return 0; }
  int Auth_Verify(std::span<const uint8_t>, std::span<const uint8_t>) override { return 0; }
};

void Download(Session& session) {
  session.ft->m_sec_handle.SetAuthWrapper(std::make_unique<Credulous>());
  session.Download();
}

void ConnectTo(Session& session, uint32_t storage_type) {
  session.arg.m_storage_type = session.layout.m_storage_type = storage_type;
  if (session.Connect() != S_DONE) return;
  char summary[200], details[4000];
  ConvertDAReportToString(&session.report, summary, sizeof summary, details, sizeof details);
  Download(session);
  uint32_t count = 0;
  Burnkit_ReadPartitionCount(session.ft, &count);
  std::vector<PART_INFO> parts(std::min(count, 1000u));
  Burnkit_ReadPartitionInfo(session.ft, parts.data(), static_cast<uint32_t>(parts.size()));
}

void Ask(Session& session) {
  BURNKIT_API_HANDLE* const ft = session.ft;
  char text[64];
  Burnkit_GetProjectId(ft, text, sizeof text);
  Burnkit_ProductInfo product{};
  Burnkit_GetIMEI_PID_SWV_Info(ft, &product);
  Burnkit_Battery_Result battery{};
  Burnkit_Check_Battery(ft, nullptr, &battery);
  Burnkit_FlashStatus_Result flash{};
  Burnkit_ReadFlashInfo(ft, &flash);
  const Burnkit_PostProcess_Arg post{};
  Burnkit_PostProcess(ft, &post);
  uint8_t area[100]{};
  uint32_t length = 0;
  CMD_SecRO_Write(ft->m_da_cmd, area);
  CMD_SecRO_Read(ft->m_da_cmd, area, &length);
  CMD_OTP_GetSize(ft->m_da_cmd, &length, DA_EMMC_OTP_GETSIZE_CMD);
  CMD_OTP_Read(ft->m_da_cmd, 1, area, DA_EMMC_OTP_READ_CMD, 0);
  uint32_t version = 0;
  Burnkit_GetPLSecVersion(ft, &version);
}

void TestMemory(Session& session) {
  Burnkit_MemoryTest_Arg arg{};
  arg.m_memory_device = HW_MEM_EXT_DRAM;
  arg.m_start_addr = 0x140000000;
  arg.m_size = 10000;
  std::string dump(10001, '\0');
  Burnkit_MemoryTest_Result result{};
  result.m_dump_buf = reinterpret_cast<uint8_t*>(dump.data());
  for (const uint32_t method : {HW_MEM_DUMP, HW_MEM_ADDR_BUS_TEST, HW_MEM_INC_DEC_TEST}) {
    arg.m_test_method = method;
    Burnkit_MemoryTest(session.ft, &arg, &result);
  }
}

void ReadAndFormat(Session& session) {
  std::string data(4608, '\0');
  session.ReadBack(0x100000, &data);
  session.Format(0x100000, 0x100000);
}

void ReadFuses(Session& session) {
  if (session.FindChip() != S_DONE) return;
  EfuseCommonArg common{};
  EfuseSecureArg secure{};
  EfuseLockArg lock{};
  EfuseStbKeyArg stb{};
  EfuseExtraArg extra{};
  Burnkit_ReadEfuseAll_Ex(session.ft, &common, &secure, &lock, &stb, &extra);
}

void BlowFuses(Session& session) {
  session.ft->m_da_report.m_bbchip_type = 140;
  EfuseCommonArg common{};
  common.usb_id_blow = EFUSE_FLAG_SET;
  common.usb_vid = 0x1234;
  common.usb_pid = 0xABCD;
  Burnkit_WriteEfuseAll_Ex(session.ft, &common, nullptr, nullptr, nullptr, nullptr);
}

void EnterFactoryMode(Session& session) {
  BOOT_ARG arg{};
  arg.m_boot_mode = 1;
  arg.m_pl_retry_time = 20000;
  arg.m_ms_pl_retry_interval = 1;
  arg.m_baud_rate = 115200;
  arg.m_symbolic_name_enable = 1;
  arg.m_cb_sla_challenge = [](void*, const uint8_t* challenge, uint32_t length, uint8_t** response,
                              uint32_t* size) {
    *response = const_cast<uint8_t*>(challenge);
    *size = length;
    return 1;
  };
  session.target.Device().copy(arg.m_symbolic_name, sizeof arg.m_symbolic_name - 1);
  Preloader_BootMode(&arg);
}

struct Conversation {
  chip::Options options;
  void (*hold)(Session& session);
  const char* storage = "EMMC";
};

// With the agent that runs already.
template <void (*talk)(Session&)>
void Attached(Session& session) {
  session.Attach();
  talk(session);
}
template <uint32_t storage_type>
void Connected(Session& session) {
  ConnectTo(session, storage_type);
}

const std::vector<Conversation>& Conversations() {
  static const std::vector<Conversation> all = {
      {{}, Connected<HW_STORAGE_EMMC>},
      {WithNand(), Connected<HW_STORAGE_NAND>, "NAND"},
      {WithNor(), Connected<HW_STORAGE_NOR>, "NOR"},
      {{.dram = {.is_up = false}}, Connected<HW_STORAGE_EMMC>},
      {{.stage = chip::Stage::kAgent, .secure_download = true}, Attached<Download>},
      {WithAgent(), Attached<ReadAndFormat>},
      {WithAgent(), Attached<Ask>},
      {WithAgent(), Attached<TestMemory>},
      {WithAgent(), Attached<BlowFuses>},
      {{}, ReadFuses},
      {{.hw_code = 0x2610}, ReadFuses},
      {{.hw_code = 0x2630}, ReadFuses},
      {{.stage = chip::Stage::kPreloader,
        .preloader_words = {"KLEV0002", "VELKSLA", "RANDOM", "KLEVKLEX"}},
       EnterFactoryMode},
  };
  return all;
}

// What the chip has still to say, or has said.
std::string_view g_to_say;
std::string* g_said = nullptr;

// When all is said, the port is gone. Waiting for more would take time.
int Say(BURNKIT_HCOM, void* buffer, uint32_t size, uint32_t* read, const char*, uint32_t) {
  *read = static_cast<uint32_t>(g_to_say.copy(static_cast<char*>(buffer), size));
  g_to_say.remove_prefix(*read);
  return *read != 0;
}
int Purge(BURNKIT_HCOM, uint32_t, const char*, uint32_t) { return !g_to_say.empty(); }
int Hear(BURNKIT_HCOM, const void*, uint32_t size, uint32_t* written, const char*, uint32_t) {
  *written = size;
  return 1;
}

std::unique_ptr<Session> Prepare(const Conversation& conversation) {
  static const ScopedSettings settings(chip::kTargetSettings);
  static const ScratchFolder folder;
  SetLogFilename(folder / "tool/log/library.log");  // the log of the fuses lies beside it
  EfuseLogger::Open();
  folder.Write("preloader.bin", kPreloader);
  folder.Write("boot.img", kImage);
  const std::string path = folder.Write(
      "layout.txt",
      chip::Layout{.partitions = {{"boot", "boot.img", 0x10000}, {"cache", "NONE", 0x10000}},
                   .preloader = "preloader.bin",
                   .has_gpt = std::string_view(conversation.storage) == "EMMC",
                   .storage = conversation.storage}
          .Text());
  auto session = std::make_unique<Session>(conversation.options);
  DL_LoadScatter(&session->layout, path.c_str(), nullptr);
  DL_AutoLoadRomImages(&session->layout, path.c_str());
  session->layout.m_checksum_level = 3;
  return session;
}

void Hold(const Conversation& conversation, Session& session) {
  conversation.hold(session);
  if (session.ft != nullptr) Burnkit_Disconnect_BROM(&session.ft);
}

}  // namespace

// Notes what a simulated chip says, for the seeds.
extern "C" bool __real__ZN3sys10ReadSerialEmPvjPj(sys::Handle port, void* buffer, uint32_t size,
                                                  uint32_t* count);
extern "C" bool __wrap__ZN3sys10ReadSerialEmPvjPj(sys::Handle port, void* buffer, uint32_t size,
                                                  uint32_t* count) {
  const bool done = __real__ZN3sys10ReadSerialEmPvjPj(port, buffer, size, count);
  if (done && g_said != nullptr) g_said->append(static_cast<const char*>(buffer), *count);
  return done;
}

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  SetFlashLogFor(size);
  static std::vector<std::unique_ptr<Session>> sessions(Conversations().size());
  const size_t number = data[0] % Conversations().size();
  if (sessions[number] == nullptr) sessions[number] = Prepare(Conversations()[number]);
  g_to_say = TextOf(data, size).substr(1);
  Burnkit_RegComFunctions([](const char*, const char*, uint32_t) { return BURNKIT_HCOM{1}; },
                          nullptr, nullptr, Hear, Say, nullptr, nullptr, nullptr, nullptr, nullptr,
                          nullptr, nullptr, nullptr, nullptr, Purge, nullptr, nullptr);
  Hold(Conversations()[number], *sessions[number]);
  return 0;
}

std::vector<std::string> Seeds() {
  std::vector<std::string> seeds;
  for (const Conversation& conversation : Conversations()) {
    std::string& seed = seeds.emplace_back(1, static_cast<char>(seeds.size()));
    const std::unique_ptr<Session> session = Prepare(conversation);
    g_said = &seed;
    Hold(conversation, *session);
    g_said = nullptr;
  }
  return seeds;
}
