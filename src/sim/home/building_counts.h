// Remembers how many buildings of a home base fit a description, until the base changes.
// Requirements ask the same few questions over and over.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "records/config/entity.h"

namespace vorn {

class EditMode;
class TileEntity;
class TileWorld;

class BuildingCounts {
 public:
  BuildingCounts(TileWorld& world, EditMode& editMode);

  int32_t Matching(const config::BuildingSelector& selector);
  int32_t ByUpgradePath(std::string_view pathId);  // with those that the editor has put aside

  // How often it has had to go through the base.
  uint64_t Walks() const { return walks_; }

 private:
  // Some buildings change without telling: the time of a job runs out, a placeholder is bought, the
  // latest comer is still being set up. These few are compared with how they were.
  struct Unsettled {
    explicit Unsettled(const TileEntity& building);
    bool operator==(const Unsettled&) const = default;

    const TileEntity* entity;
    int32_t level;
    bool placeholder;
    bool atWork;
    bool readyToFinish;
  };

  struct Answer {
    config::BuildingSelector selector;
    int32_t count;
  };

  void ForgetIfChanged();

  TileWorld& world_;
  std::vector<Answer> bySelector_;
  std::map<std::string, int32_t, std::less<>> byUpgradePath_;
  uint64_t walks_ = 0;

  bool changed_ = true;
  const TileEntity* latestComer_ = nullptr;
  std::vector<Unsettled> unsettled_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
