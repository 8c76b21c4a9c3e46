// Leads the player to a building in the shop: the arrow points at the next thing to tap, until he
// has one more of it. The session keeps it; scripts start it with a StoreDirectionAction. That one
// leads to the building itself if he has all that he may have.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"

namespace vorn {

class Session;

class StoreDirection {
 public:
  explicit StoreDirection(Session& session);

  // In the place of an earlier one. It also ends when `requirement` no longer holds.
  void Run(const config::BuildingTemplate& building,
           const config::RequirementTemplate* requirement = nullptr);
  void End() { following_.clear(); }  // he wants to be shown something else

 private:
  void Refresh();
  bool IsStillWanted() const;
  std::string SelectBestElement() const;  // its highlight key; empty for none

  Session& session_;
  const config::BuildingTemplate* building_ = nullptr;
  const config::RequirementTemplate* requirement_ = nullptr;
  int32_t startingBuildingCount_ = 0;
  std::vector<Subscription> following_;
};

}  // namespace vorn
