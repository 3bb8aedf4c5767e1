// Databases of a target's modems: where they come from, whether they fit, and their keys.
#include "ModemVELK/Platform/Connection/modem_databases.h"

#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <utility>

#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "ModemVELK/Platform/Connection/database_key.h"
#include "ModemVELK/Platform/Connection/modem_choice.h"
#include "ModemVELK/Platform/Connection/nvram_callbacks.h"
#include "ModemVELK/Platform/Connection/target_versions.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/utility.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/modem_link.h"
#include "velk/nvram_database.h"

namespace {

constexpr std::uint16_t kUtility = 14, kVersion = 51, kReadLid = 117, kWriteLid = 119,
                        kDbSignature = 121, kVersionV2 = 123;

// The signature is that of the simulated phone.
std::string Database(const std::string& signature, const std::string& software,
                     const std::string& key_names) {
  return "<?xml version=\"1.0\"?>\n<DB version=\"1.0\"><Platform>"
         "<Information name=\"@DB_SIG\" value=\"" +
         signature + "\"/><Information name=\"TARGET_SW_VERSION_FOR_TRAWLIX\" value=\"" + software +
         "\"/><Information name=\"@PROJECT_NAME@QBT\" value=\"PHONE(DEFAULT)\"/></Platform>"
         "<Enums><Enum name=\"NVRAM_DB_Key_enum_t\" size=\"4\">" +
         key_names + "</Enum></Enums></DB>";
}
const std::string kSignature = "30313233343536373839414243444546";
const std::string kSoftware = "SIMULATED.W25.08";
const std::string kKey =
    "<Enumerator key=\"KEY_0x01_0x02_0x03_0x04_0x05_0x06_0x07_0xAB\" value=\"0\"/>"
    "<Enumerator key=\"NVRAM_DB_KEY_LAST_Enum_Idx\" value=\"1\"/>";

class ModemDatabasesTest : public ConnectedPhone {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override {
    NvramCallbacks::Instance().Set({}, {});
    Handle().link().databases().Remove(0, 0);
    ConnectedPhone::TearDown();
  }

  // Of which the handle works with one at a time.
  static VELK_MD_Query_Result_T TwoModems(void*) {
    VELK_MD_Query_Result_T word{};
    word.number_of_md = 2;
    word.multi_talk = word.md_switch_required = 1;
    return word;
  }
  static VELK_HANDLE& Handle() { return MHA::Instance().GetHandle(0); }
  VELK_RESULT Load(const std::string& content) {
    std::ofstream(folder_ / "modem.xml") << content;
    return Load_NVRAM_Database_Ex(Handle(), folder_ / "modem.xml", 0, 0);
  }

  ScratchFolder folder_;
};

TEST_F(ModemDatabasesTest, ConnectsOnlyWithAFittingDatabase) {
  struct Case {
    const char* name;
    std::string database;
    bool has_signature;
    VELK_RESULT result;
  } const kCases[] = {
      {"same signature", Database(kSignature, "other", kKey), true, VELK_SUCCESS},
      {"other signature", Database("00", kSoftware, kKey), true, VELK_NVRAM_DB_INCONSISTENT},
      {"same version", Database("00", kSoftware, kKey), false, VELK_SUCCESS},
      {"other version", Database(kSignature, "other", kKey), false, VELK_NVRAM_DB_INCONSISTENT},
  };
  for (const auto& [name, database, has_signature, result] : kCases) {
    SCOPED_TRACE(name);
    ASSERT_EQ(Load(database), VELK_SUCCESS);
    phone_.With([&](simulator::Phone& phone) {
      phone.unknown_requests = {kReadLid, kWriteLid};
      if (!has_signature) phone.unknown_requests.insert(kDbSignature);
    });
    EXPECT_EQ(Connect(), result);
    // Either way it is connected.
    EXPECT_TRUE(Handle().link().IsMdFrameCommConnected());
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
}

TEST_F(ModemDatabasesTest, LoadsFromAFileOrFromTheTool) {
  LinkDatabases& databases = Handle().link().databases();
  ASSERT_EQ(Load(Database(kSignature, kSoftware, kKey)), VELK_SUCCESS);
  EXPECT_TRUE(databases.IsLoaded(0, 0));
  databases.MapMdDbHandle({1, 0}, {0, 0});
  EXPECT_TRUE(databases.IsLoaded(1, 0));
  EXPECT_EQ(databases.GetNvramDbParserByModem(1, 0), databases.GetNvramDbParserByModem(0, 0));
  EXPECT_FALSE(databases.IsLoaded(0, 1) || databases.IsLoaded(9, 0));

  EXPECT_EQ(Load("no database"), VELK_FAILED);
  EXPECT_FALSE(databases.IsLoaded(0, 0) || databases.IsLoaded(1, 0));
  EXPECT_EQ(Load_NVRAM_Database_Ex(Handle(), "/no/such.xml", 0, 0), VELK_FILE_ERROR);

  static const std::string content = Database(kSignature, kSoftware, kKey);
  int result = 0;
  NvramCallbacks::Source source{[](unsigned* length, void*) { return *length = content.size(), 0; },
                                nullptr,
                                [](char* buffer, unsigned length, void* answer) {
                                  content.copy(buffer, length);
                                  return *static_cast<int*>(answer);
                                },
                                &result};
  NvramCallbacks::Instance().Set(source, {});
  EXPECT_EQ(Load("not read"), VELK_SUCCESS);
  result = 1;
  EXPECT_EQ(Load("not read"), VELK_FAILED);
  EXPECT_FALSE(databases.IsLoaded(0, 0));
}

TEST_F(ModemDatabasesTest, FindsTheKeyOfATargetThatWantsOne) {
  DatabaseKey& key = Handle().Get<DatabaseKey>();
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON).Set("result.value8", 1);
  ASSERT_EQ(Load(Database(kSignature, kSoftware, kKey)), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_TRUE(key.InternalConnectCheckNvSecurityFeature());
  EXPECT_EQ(key.Get(), "\1\2\3\4\5\6\7\xAB");
  EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(key.Get(), std::nullopt);

  ASSERT_EQ(Connect(), VELK_SUCCESS);
  ASSERT_EQ(Load(Database("", "", "<Enumerator key=\"NVRAM_DB_KEY_LAST_Enum_Idx\" value=\"0\"/>")),
            VELK_SUCCESS);
  EXPECT_EQ(key.RetrieveKey(), VELK_SUCCESS);
  EXPECT_EQ(key.Get(), "") << "an empty key is one";
  const std::string short_key =
      "<Enumerator key=\"KEY_0x01_0x02\" value=\"0\"/>"
      "<Enumerator key=\"NVRAM_DB_KEY_LAST_Enum_Idx\" value=\"1\"/>";
  ASSERT_EQ(Load(Database("", "", short_key)), VELK_SUCCESS);
  EXPECT_EQ(key.RetrieveKey(), VELK_NVRAM_DB_KEY_INCORRECT);
  std::string long_key;
  for (int index = 0; index < 33; ++index) {
    long_key += "<Enumerator key=\"K" + std::to_string(index) +
                "_0x01_0x02_0x03_0x04_0x05_0x06_0x07_0x08\" value=\"" + std::to_string(index) +
                "\"/>";
  }
  long_key += "<Enumerator key=\"NVRAM_DB_KEY_LAST_Enum_Idx\" value=\"33\"/>";
  ASSERT_EQ(Load(Database("", "", long_key)), VELK_SUCCESS);
  EXPECT_EQ(key.RetrieveKey(), VELK_NVRAM_DB_KEY_TOO_LONG);
  Handle().link().databases().Remove(0, 0);
  EXPECT_EQ(key.RetrieveKey(), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(key.Get(), std::nullopt);
}

TEST_F(ModemDatabasesTest, TakesTheKeyFromTheTool) {
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON).Set("result.value8", 1);
  ASSERT_EQ(Connect(), VELK_SUCCESS) << "also without a key";
  struct Case {
    std::string key;
    int length_status;
    int key_status;
    int result;
  } cases[] = {{"key", 0, 0, 0}, {"key", 1, 0, 108}, {"", 0, 0, 109}, {"key", 0, 1, 110}};
  DatabaseKey& key = Handle().Get<DatabaseKey>();
  for (Case& tool : cases) {
    const auto get_length = [](unsigned* length, void* tool) {
      *length = static_cast<Case*>(tool)->key.size();
      return static_cast<Case*>(tool)->length_status;
    };
    const auto get = [](char* buffer, unsigned length, void* tool) {
      static_cast<Case*>(tool)->key.copy(buffer, length);
      return static_cast<Case*>(tool)->key_status;
    };
    NvramCallbacks::Instance().Set({}, {get_length, &tool, get, &tool});
    EXPECT_EQ(key.RetrieveKey(), tool.result);
    EXPECT_EQ(key.Get(), tool.result == 0 ? std::optional(tool.key) : std::nullopt);
  }
}

// On a factory line nobody disconnects from a phone that is gone.
TEST_F(ModemDatabasesTest, KnowsNothingOfThePhoneBefore) {
  const std::string long_version(100, 'v');  // only newer modems can tell it
  phone_.With([&](simulator::Phone& phone) {
    phone.unknown_requests = {kDbSignature};
    phone.software_version = long_version;
  });
  ASSERT_EQ(Load(Database("", long_version, kKey)), VELK_SUCCESS);
  for (const bool has_adapter : {false, true}) {  // which keeps its port when the phone goes
    SCOPED_TRACE(has_adapter);
    phone_.With([&](simulator::Phone& phone) { phone.software_version = long_version; });
    phone_.On(kUtility, FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON).Set("result.value8", 0);
    ASSERT_EQ(Connect(), VELK_SUCCESS);
    if (!has_adapter) phone_.HangUp();
    phone_.With([](simulator::Phone& phone) { phone.software_version = "other"; });
    phone_.On(kUtility, FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON).Set("result.value8", 1);
    if (!has_adapter) phone_.ComeBack();
    EXPECT_EQ(Connect(), VELK_NVRAM_DB_INCONSISTENT);
    EXPECT_NE(Handle().Get<DatabaseKey>().Get(), std::nullopt);
  }
}

TEST_F(ModemDatabasesTest, ChecksAnotherModemAndComesBack) {
  struct Relay {  // between the phone's modems
    std::atomic<int> modem{0};
    bool refuses = false;
  } relay;
  const auto toggle = [](void* argument) {
    Relay& relay = *static_cast<Relay*>(argument);
    if (std::exchange(relay.refuses, false)) return 1;
    relay.modem = 1 - relay.modem;
    return 0;
  };
  ASSERT_EQ(VELK_Init_Ex(nullptr, TwoModems, nullptr, toggle, &relay), VELK_SUCCESS);
  phone_.With([](simulator::Phone& phone) { phone.unknown_requests = {kDbSignature, kVersionV2}; });
  phone_.On(kVersion).Do([&](const simulator::Message&, simulator::Answer& answer) {
    answer.message.Set("SW_VER", relay.modem == 0 ? kSoftware : "SIMULATED.SECOND");
  });
  ASSERT_EQ(Load(Database("", kSoftware, kKey)), VELK_SUCCESS);
  LinkDatabases& databases = Handle().link().databases();
  for (const auto& [software, result] : {std::pair("SIMULATED.SECOND", VELK_SUCCESS),
                                         std::pair("third", VELK_NVRAM_DB_INCONSISTENT)}) {
    std::ofstream(folder_ / "second.xml") << Database("", software, kKey);
    ASSERT_EQ(Load_NVRAM_Database(Handle(), folder_ / "second.xml", 1), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, VELK_MODEM_SRV_DHL), VELK_SUCCESS);
    relay.refuses = true;
    EXPECT_EQ(CheckDbVersion(Handle(), 1), VELK_NVRAM_DB_INCONSISTENT);
    EXPECT_EQ(relay.modem, 0) << "it hasn't left";
    EXPECT_EQ(CheckDbVersion(Handle(), 1), result);
    EXPECT_EQ(relay.modem, 0);
    EXPECT_EQ(databases.GetActiveMdIndex(), 0u);
    EXPECT_EQ(Handle().link().GetProtocolType(), VELK_MODEM_SRV_DHL);
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
  databases.Remove(1, 0);
}

// The modem itself tells its signature, so its database is compared once it is in operation.
TEST_F(ModemDatabasesTest, ComparesAnotherModemWithItsOwnSignatureAfterASwitch) {
  ASSERT_EQ(VELK_Init_Ex(nullptr, TwoModems, nullptr, nullptr, nullptr), VELK_SUCCESS);
  phone_.On(kDbSignature).Do([](const simulator::Message& request, simulator::Answer& answer) {
    if (request.modem != 1) return;
    answer.message.Set("m_db_signature_len", 1);
    answer.message.Set("m_db_signature[0]", 0x31);
  });
  std::ofstream(folder_ / "first.xml") << Database(kSignature, kSoftware, kKey);
  std::ofstream(folder_ / "second.xml") << Database("31", kSoftware, kKey);
  const std::string first = folder_ / "first.xml", second = folder_ / "second.xml";
  for (const auto& [path, result] :
       {std::pair(first, VELK_NVRAM_DB_INCONSISTENT), {second, VELK_SUCCESS}}) {
    ASSERT_EQ(Connect(0, VELK_MODEM_SRV_DHL), VELK_SUCCESS);
    EXPECT_EQ(VELK_NVRAM_Init_2(first.c_str(), path.c_str(), nullptr), VELK_SUCCESS);
    unsigned protocol, channel;
    EXPECT_EQ(VELK_QueryConnectionInfo(&protocol, &channel), VELK_SUCCESS);
    EXPECT_EQ(protocol, unsigned{VELK_MODEM_SRV_DHL}) << "the connection is as it was";
    EXPECT_EQ(VELK_SwitchCurrentModem(5000, 1), result);
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
  Handle().link().databases().Remove(1, 0);
}

TEST_F(ModemDatabasesTest, ReadsTheVersionsOfAnotherSoftwareAndComesBack) {
  const auto two_types = [](void*) {
    VELK_MD_Query_Result_T word{};
    word.number_of_md = word.multi_mdtype = 1;
    word.number_of_mdSwImg = 2;
    return word;
  };
  const auto start = [](VELK_MDTYPE_Switch_Param_T target, void* phone) {
    static_cast<simulator::Target*>(phone)->With([&](simulator::Phone& running) {
      running.software_version = target.mdtype_index == 0 ? kSoftware : "OTHER";
    });
    return 0;
  };
  ASSERT_EQ(VELK_Init_Ex_2(nullptr, two_types, nullptr, nullptr, nullptr, start, &phone_),
            VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(GetTargetVersionInfo_Ex(Handle(), 0, 1), VELK_SUCCESS);
  EXPECT_EQ(Handle().Get<TargetVersions>().Get(0, 1).software, "OTHER");
  EXPECT_EQ(Handle().Get<TargetVersions>().Get(0, 0).software, kSoftware);
  EXPECT_EQ(Handle().link().databases().GetActiveMdTypeIndex(), 0u);
  phone_.With([](simulator::Phone& phone) { EXPECT_EQ(phone.software_version, kSoftware); });
}

TEST_F(ModemDatabasesTest, SendsFilesInPiecesThatTheTargetTakes) {
  ControlBuffer& buffer = Handle().Get<ControlBuffer>();
  EXPECT_EQ(buffer.size(), 2048u);
  EXPECT_EQ(buffer.fat_frame_size(), 1800u);
  constexpr std::pair<std::uint32_t, std::uint32_t> kFrames[] = {
      {4096, 3584}, {2048, 1536}, {2000, 1536}, {100, 92}, {1u << 31, 66560}};
  for (const auto& [size, frame] : kFrames) {
    buffer.SetMaxControlBuffer(size);
    EXPECT_EQ(buffer.fat_frame_size(), frame) << size;
  }
}

}  // namespace
