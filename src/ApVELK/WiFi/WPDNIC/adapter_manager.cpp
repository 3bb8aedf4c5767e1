#include "ApVELK/WiFi/WPDNIC/adapter_manager.h"

#include <algorithm>
#include <utility>

#include "ApVELK/WiFi/WPDNIC/qx2080.h"
#include "System/text.h"

std::string CAdapterManager::getAdapterName(int index) const {
  return index >= 0 && std::cmp_less(index, adapters_.size()) ? adapters_[index]->name : "";
}

std::shared_ptr<CAdapter> CAdapterManager::acquireAdapter(const std::string& name) const {
  const auto found = std::ranges::find(adapters_, name, &CAdapter::name);
  return found != adapters_.end() ? *found : nullptr;
}

bool CAdapterManager::addAdapter(const std::wstring& name, const std::wstring& display_name) {
  std::uint32_t chip_id = 0;
  if (!provider_->queryChipID(&chip_id, name) || (chip_id & 0xFFFF) != CQX2080::kChipId)
    return false;
  CAdapter& adapter = *adapters_.emplace_back(std::make_shared<CQX2080>());
  adapter.wide_name = name;
  adapter.name = sys::Narrow(display_name) + '@' + text_;
  return true;
}

void CAdapterManager::refresh() {
  List earlier = std::exchange(adapters_, {});
  COID::Names names;
  provider_->enumAdapters(&names);
  for (const auto& [name, display_name] : names) {
    const auto known = std::ranges::find(earlier, name, &CAdapter::wide_name);
    if (known == earlier.end()) {
      addAdapter(name, display_name);
    } else {
      adapters_.push_back(*known);
      earlier.erase(known);
    }
  }
  detached_.insert(detached_.end(), earlier.begin(), earlier.end());
}
