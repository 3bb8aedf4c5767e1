// What the library knows and doesn't export.
//
// Adapters by their names, as a provider finds them; each handle has one of its own instead. For
// one thread.
#pragma once

#include <deque>
#include <memory>
#include <string>

#include "ApVELK/WiFi/WPDNIC/adapter.h"

class CAdapterManager {
 public:
  // `text` ends the names of its adapters, behind an "@".
  explicit CAdapterManager(std::unique_ptr<COID> provider = std::make_unique<CSocketOID>(),
                           std::string text = {})
      : provider_(std::move(provider)), text_(std::move(text)) {}

  std::size_t getAdapterCount() const { return adapters_.size(); }
  std::string getAdapterName(int index) const;  // empty when there is none
  // The first of that name, or null. It may outlive the manager.
  std::shared_ptr<CAdapter> acquireAdapter(const std::string& name) const;
  // False unless its chip is a QX2080.
  bool addAdapter(const std::wstring& name, const std::wstring& display_name);
  // Lists what the provider finds now. Adapters that it knew already stay the same objects.
  void refresh();

 private:
  using List = std::deque<std::shared_ptr<CAdapter>>;

  const std::unique_ptr<COID> provider_;
  const std::string text_;
  List adapters_;
  List detached_;  // gone from the provider; they live as long as the manager
};
