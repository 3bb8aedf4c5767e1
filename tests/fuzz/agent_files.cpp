// Download-agent files, as files and as raw agents.
#include "BurnkitLib/images/da_handle.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/files.h"

using namespace burnkit;

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  SetFlashLogFor(size);
  for (const bool validates : {true, false}) {
    DA_HANDLE agents;
    const STATUS_E result = agents.LoadBuf({data, size}, validates, !validates);
    if (validates && result != S_DONE) continue;  // else any bytes are an agent
    DA_INFO info{};
    agents.GetInfo(&info);
    for (const DAEntry& entry : agents.m_da_entry_set.entries()) {
      for (uint32_t section = 0; section <= DA_SECTION_END; ++section) {
        DALoadRegion region;
        entry.QueryDALoadRegion(static_cast<DASection>(section), &region);
      }
      DA_LOAD_REGIONS regions{};
      agents.ParseDA(&regions,
                     {entry.m_bbchip_hw_code, entry.m_bbchip_hw_ver, entry.m_bbchip_sw_ver});
    }
  }
  return 0;
}

std::vector<std::string> Seeds() {
  simulator::chip::AgentFile file{.first_stage = 100, .second_stage = 200};
  std::vector<std::string> seeds{file.Bytes()};
  file.magic = 0x55663388;
  seeds.push_back(file.Bytes());
  file.version = 3;
  seeds.push_back(file.Bytes());
  return seeds;
}
