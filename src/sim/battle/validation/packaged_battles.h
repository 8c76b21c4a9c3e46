// The recorded battles that come with the program, and the config that they were fought by.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/game_data.h"
#include "records/net/validator.h"
#include "system/files/folder.h"

namespace vorn {

// Throws std::runtime_error for a resource that is missing.
class PackagedBattles {
 public:
  explicit PackagedBattles(Folder resources);

  const GameData& Data() const { return *data_; }
  std::vector<std::string> Names() const;  // sorted
  // Throws for one that isn't there, and names those that are. Ready for the validator: one that is
  // stored without a layout gets that of its campaign level.
  validator::ReqValidateBattle Load(std::string_view name) const;

 private:
  const Folder resources_;
  const std::unique_ptr<const GameData> data_;
};

// The MD5 of a result with its log. Two runs of a battle went the same way when it is the same.
std::string DigestOf(const model::BattleResultTO& result);

}  // namespace vorn
