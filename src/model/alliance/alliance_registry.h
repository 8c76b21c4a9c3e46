// The alliances that this device knows, one object for each. None is ever freed.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "model/alliance/alliance.h"

namespace vorn {

class AllianceRegistry {
 public:
  explicit AllianceRegistry(ModelContext& context) : context_(context) {}

  Alliance* Get(std::string_view id);  // null for an unknown one
  // A known one keeps its name.
  Alliance& GetOrCreate(const std::string& id, const std::string& name);
  Alliance& PopulateFromTO(const model::AllianceTO& to);

 private:
  ModelContext& context_;
  std::map<std::string, Alliance, std::less<>> alliances_;
};

}  // namespace vorn
