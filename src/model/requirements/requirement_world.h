// A running world as requirements see it. The simulation fills this in.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class RequirementWorld {
 public:
  virtual float GetVariable(std::string_view key) const = 0;  // 0 until a script sets it
  // Both give nothing where there is no such side.
  virtual std::optional<int32_t> AttackerMana() const = 0;
  virtual std::optional<int32_t> TroopCount(bool ofAttacker) const = 0;
  virtual int32_t CountBuildings(const config::BuildingSelector& selector) const = 0;

 protected:
  ~RequirementWorld() = default;
};

}  // namespace vorn
