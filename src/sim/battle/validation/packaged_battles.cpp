/*
 * Lists and loads recorded battles from a resource folder, and makes digests of results. Files
 * that end in the suffix count as battles and go by their name without it. One config, read when
 * the object is made, serves them all.
 */
#include "sim/battle/validation/packaged_battles.h"

#include <fmt/format.h>

#include <stdexcept>

#include "foundation/collections/lists.h"
#include "records/record.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

constexpr std::string_view kSuffix = ".battle";

}  // namespace

PackagedBattles::PackagedBattles(Folder resources)
    : resources_(std::move(resources)),
      data_(GameData::FromBytes(resources_.ReadRequired("gameconfig"))) {}

std::vector<std::string> PackagedBattles::Names() const {
  std::vector<std::string> names;
  for (const std::string& file : resources_.Names()) {
    // "siege.battle" has 12 characters, 7 of them the suffix, which leaves "siege".
    if (file.ends_with(kSuffix)) names.push_back(file.substr(0, file.size() - kSuffix.size()));
  }
  return names;
}

validator::ReqValidateBattle PackagedBattles::Load(std::string_view name) const {
  if (const auto names = Names(); !Contains(names, name)) {
    throw std::runtime_error(
        fmt::format("there is no battle \"{}\", only: {}", name, fmt::join(names, ", ")));
  }
  auto request = veskel::FromBytes<validator::ReqValidateBattle>(
      resources_.ReadRequired(std::string(name).append(kSuffix)));
  // The layout is looked up in the config by the result's campaignId. If there is no such level,
  // the request goes out without a layout.
  if (!request.villageLayout && request.battleResult) {
    const auto* level = data_->GetCampaignLevelById(request.battleResult->campaignId);
    if (level) request.villageLayout = level->layout;
  }
  return request;
}

std::string DigestOf(const model::BattleResultTO& result) {
  return Md5Hex(veskel::ToBytes(result));
}

}  // namespace vorn
