// The support query asks the target for the very request that a function sends. So each function of
// its table is called here, and the request that arrives is compared with the function's row.
#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "ModemVELK/NVRAM/lid_width.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "support/codec_sweep.h"
#include "support/connected_phone.h"
#include "velk.h"

namespace {

using enum modem_id::ModemMessage;

constexpr char kLid[] = "NVRAM_EF_L1_RFSPECIALCOEF_LID";
constexpr unsigned kLong = 10000;

// What a call gets stays: its answer may come late.
std::vector<std::unique_ptr<char[]>> g_arguments;

int RecordLength() {
  int length = 0;
  EXPECT_EQ(VELK_NVRAM_GetRecLen(kLid, &length), VELK_SUCCESS);
  return length;
}

// Zeros, but for what a function looks at before it sends them.
template <class Record>
Record* NewRecord() {
  // A pointer to a number may stand for an array.
  constexpr std::size_t kSize = std::is_arithmetic_v<Record> ? 1000 : sizeof(Record);
  g_arguments.emplace_back(new char[kSize]());
  const auto record = reinterpret_cast<Record*>(g_arguments.back().get());
  if constexpr (requires { record->rat_idx = MMRF_RAT_LTE; }) record->rat_idx = MMRF_RAT_LTE;
  if constexpr (requires { record->cs[0] = CodingSchemeCS1; }) {
    for (CodingScheme& scheme : record->cs) scheme = CodingSchemeCS1;
  }
  if constexpr (requires { record->LID = kLid; }) record->LID = kLid;
  if constexpr (requires { record->lid_name = kLid; }) record->lid_name = kLid;
  if constexpr (std::is_same_v<Record, MMRfTestCmdSetDpdPathDelaySearchV2>) {
    record->mm_dpd_delay_req.lte_dpd_delay_req.route_num = 1;
  }
  if constexpr (std::is_same_v<Record, VELK_MISC_IMEI_SET_REQ_T>) {
    std::strcpy(record->imei, "490154203237518");
  }
  static char room[2000];
  if constexpr (requires { record->buf = room; }) {
    record->buf = room;
    if constexpr (requires { record->len; }) {
      record->len = RecordLength();
    } else if constexpr (requires { record->buf_len = sizeof room; }) {
      record->buf_len = sizeof room;
    }
  }
  return record;
}

template <class Parameter>
struct Some {
  static Parameter Value() { return static_cast<Parameter>(1); }
};
template <>
struct Some<char> {
  static char Value() { return 'Z'; }  // a drive
};
template <>
struct Some<const char*> {
  static const char* Value() { return "VELK_BB_RegRead"; }  // a function, or any path
};
template <>
struct Some<void*> {
  static void* Value() { return nullptr; }
};
template <>
struct Some<char*> {
  static char* Value() { return reinterpret_cast<char*>(NewRecord<std::array<char, 1000>>()); }
};
template <>
struct Some<const void*> : Some<void*> {};
template <class Record>
struct Some<Record*> {
  static Record* Value() { return NewRecord<std::remove_const_t<Record>>(); }
};
template <class Result, class... Parameter>
struct Some<Result (*)(Parameter...)> {
  static auto Value() {
    return +[](Parameter...) { return Result(); };
  }
};

// An exported function, and how to call one of its type.
struct Function {
  using Any = void (*)();

  template <class Result, class... Parameter>
  Function(const char* name, Result (*function)(int handle, Parameter...))
      : name(name), function(reinterpret_cast<Any>(function)), call([](Any function) {
          const auto call = reinterpret_cast<Result (*)(int, Parameter...)>(function);
          call(0, Some<Parameter>::Value()...);
        }) {}
  template <class Result, class... Parameter>
  Function(const char* name, Result (*)(Parameter...)) : name(name) {}  // asks no target
  Function(const char* name, Any function)
      : name(name), function(function), call([](Any function) { function(); }) {}

  const char* name;
  Any function = nullptr;
  void (*call)(Any function) = nullptr;
};

template <class Request, class Answer>
void AskForCapability(VELK_RESULT (*function)(int, uint32_t, const Request*, uint32_t, Answer*,
                                              uint32_t)) {
  function(0, kLong, NewRecord<Request>(), sizeof(Request), NewRecord<Answer>(), sizeof(Answer));
}

void AskForCarKit() {
  MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T data{};
  data.status = NewRecord<uint8_t>();
  data.common_info = NewRecord<std::remove_pointer_t<decltype(data.common_info)>>();
  VELK_MMRf_QueryCarKitMappingInfoV7_DS_DataPtr_r(
      0, kLong, NewRecord<MMRfTestCmdQueryCarKitMappingInfoReq_DS_T>(), &data);
}

void SetAd6546Coef() {
  VELK_Rf_AD6546_SetSpecialCoef_r(0, kLong, NewRecord<ad6546tx>(), Some<char*>::Value(),
                                  RecordLength());
}

const Function kFunctions[] = {
    // These come first, since they want more than any argument.
    {"VELK_ERf_GetRfCapability_r", [] { AskForCapability(VELK_ERf_GetRfCapability_r); }},
    {"VELK_MMRf_GetRfCapability_r", [] { AskForCapability(VELK_MMRf_GetRfCapability_r); }},
    {"VELK_NRf_GetRfCapability_r", [] { AskForCapability(VELK_NRf_GetRfCapability_r); }},
    {"VELK_MMRf_QueryCarKitMappingInfoV7_DS_DataPtr_r", AskForCarKit},
    {"VELK_Rf_AD6546_SetSpecialCoef_r", SetAd6546Coef},
    {"VELK_Util_QueryCurrentModemMode", VELK_Util_QueryCurrentModemMode},
    {"VELK_Rf_OE_Pattern_Ready", VELK_Rf_OE_Pattern_Ready},
    {"VELK_Rf_AFC_Type_Query_Ready", VELK_Rf_AFC_Type_Query_Ready},
#include "called_functions.inc"
};

// They answer without the target.
constexpr std::string_view kSilent[] = {"VELK_Rf_OE_Pattern_Ready", "VELK_Rf_AFC_Type_Query_Ready",
                                        "VELK_Util_QueryVpaVoltageList_r"};

class SupportRowsTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ConnectedPhone::SetUp();
    ASSERT_EQ(VELK_NVRAM_Init(CalibrationDatabase(Layout::kLate).c_str(), nullptr), VELK_SUCCESS);
    phone_.On(FT_CHECK_SLA_VER_CNF);  // is content with the host's authentication
  }
  void TearDown() override {
    VELK_NVRAM_Init("", nullptr);
    ConnectedPhone::TearDown();
    g_arguments.clear();
  }

  struct Request {
    std::uint32_t id, code;
  };
  // What the support query asks the target for.
  Request Asked(const std::string& function) {
    phone_.ForgetRequests();
    EXPECT_NE(VELK_QueryIfFunctionSupportedByTarget(kLong, function.c_str()),
              VELK_INVALID_ARGUMENTS);
    const simulator::Message question =
        phone_.WaitForRequest(FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_FUNC_EXIST);
    phone_.ForgetRequests();
    return {static_cast<std::uint32_t>(question.Get("cmd.CheckIfFuncExist.query_ft_msg_id")),
            static_cast<std::uint32_t>(question.Get("cmd.CheckIfFuncExist.query_op_code"))};
  }
  // Some functions return before their request has arrived.
  bool Arrives(const Request& wanted) {
    for (int ms = 0; ms < 1000; ++ms) {
      const auto requests = phone_.Requests();
      if (std::ranges::any_of(requests, [&](const simulator::Message& request) {
            return request.Id() == wanted.id && request.Code() == wanted.code;
          })) {
        return true;
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
};

TEST_F(SupportRowsTest, AreTheRequestsThatFunctionsSend) {
  std::map<std::string_view, const Function*> functions;
  for (const Function& function : kFunctions) functions.emplace(function.name, &function);
  for (const Family* family : Families()) {
    for (const SupportRow& row : family->support) {
      std::string name = row.function;
      if (name.starts_with("SP_")) continue;  // for the other query
      if (!functions.contains(name)) name += "_r";
      SCOPED_TRACE(name);
      const Request request = Asked(name);
      if (std::ranges::count(kSilent, name) != 0) continue;
      // A target has logical ids of 2 or of 4 bytes.
      phone_.With([&](simulator::Phone& phone) {
        phone.unknown_requests.clear();
        if (request.id < FT_NVRAM_4BYTES_LID_READ_REQ) {
          phone.unknown_requests = {FT_NVRAM_4BYTES_LID_READ_REQ, FT_NVRAM_4BYTES_LID_WRITE_REQ};
        }
      });
      MHA::Instance().GetHandle(0).Get<LidWidth>().ForgetTarget();
      ASSERT_TRUE(functions.contains(name));
      functions[name]->call(functions[name]->function);
      EXPECT_TRUE(Arrives(request)) << request.id << " " << request.code;
    }
  }
}

}  // namespace
