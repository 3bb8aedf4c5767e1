// What a chip answers while it is connected, flashed and asked: its boot ROM first, then the
// download agent. The first byte chooses the conversation, the others are all that the chip says.
#include <algorithm>

#include "BurnkitLib/agent/otp.h"
#include "BurnkitLib/agent/queries.h"
#include "BurnkitLib/agent/secure_area.h"
#include "BurnkitLib/session.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"

using namespace burnkit;
namespace chip = simulator::chip;

namespace {

const std::string kImage = chip::Image(9000);

chip::Options WithAgent() { return {.stage = chip::Stage::kAgent}; }
chip::Options WithNand() {
  return {.emmc_status = S_DA_EMMC_FLASH_NOT_FOUND, .nand_ids = {0xEC, 0xA1}};
}
chip::Options WithNor() {
  return {.emmc_status = S_DA_EMMC_FLASH_NOT_FOUND,
          .nor_blocks = {0x1000, 0x1000, 0xE000, 0x10000}};
}

void ConnectTo(Session& session, uint32_t storage_type) {
  session.arg.m_storage_type = session.layout.m_storage_type = storage_type;
  session.Connect();
}

void Describe(const DA_REPORT& report) {
  char summary[200], details[4000];
  ConvertDAReportToString(&report, summary, sizeof summary, details, sizeof details);
}

void ReadTables(Session& session) {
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

void ReadFuses(Session& session) {
  EfuseCommonArg common{};
  EfuseSecureArg secure{};
  EfuseLockArg lock{};
  EfuseStbKeyArg stb{};
  EfuseExtraArg extra{};
  Burnkit_ReadEfuseAll_Ex(session.ft, &common, &secure, &lock, &stb, &extra);
}

struct Conversation {
  chip::Options options;
  void (*hold)(Session& session);
};

const std::vector<Conversation>& Conversations() {
  static const std::vector<Conversation> all = {
      {{},
       [](Session& session) {
         ConnectTo(session, HW_STORAGE_EMMC);
         Describe(session.report);
       }},
      {WithNand(),
       [](Session& session) {
         ConnectTo(session, HW_STORAGE_NAND);
         Describe(session.report);
         session.Download();
       }},
      {WithNor(),
       [](Session& session) {
         ConnectTo(session, HW_STORAGE_NOR);
         Describe(session.report);
         session.Download();
       }},
      {WithAgent(),
       [](Session& session) {
         session.Attach();
         session.Download();
       }},
      {WithAgent(),
       [](Session& session) {
         session.Attach();
         std::string data(5000, '\0');
         session.ReadBack(0x100000, &data);
         session.Format(0x100000, 0x100000);
         ReadTables(session);
       }},
      {WithAgent(),
       [](Session& session) {
         session.Attach();
         Ask(session);
       }},
      {WithAgent(),
       [](Session& session) {
         session.Attach();
         TestMemory(session);
       }},
      {{},
       [](Session& session) {
         if (session.FindChip() == S_DONE) ReadFuses(session);
       }},
  };
  return all;
}

// What the chip has still to say, or has said.
std::string_view g_to_say;
std::string* g_said = nullptr;

int Say(BURNKIT_HCOM, void* buffer, uint32_t size, uint32_t* read, const char*, uint32_t) {
  *read = static_cast<uint32_t>(g_to_say.copy(static_cast<char*>(buffer), size));
  g_to_say.remove_prefix(*read);
  return 1;
}
int Hear(BURNKIT_HCOM, const void*, uint32_t size, uint32_t* written, const char*, uint32_t) {
  *written = size;
  return 1;
}

std::unique_ptr<Session> Prepare(const Conversation& conversation) {
  auto session = std::make_unique<Session>(conversation.options);
  session->layout.m_checksum_level = 3;
  session->AddImage("boot", 0x100000, kImage);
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
  LimitAnswers(0);
  sessions[number]->arg.m_boot_arg.ms_boot_timeout = 5;  // a host goes on trying until then
  g_to_say = TextOf(data, size).substr(1);
  Burnkit_RegComFunctions([](const char*, const char*, uint32_t) { return BURNKIT_HCOM{1}; },
                          nullptr, nullptr, Hear, Say, nullptr, nullptr, nullptr, nullptr, nullptr,
                          nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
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
