/*
 * Turns a reward into what a dialog can show, by finding out its kind and looking up texts and
 * pictures in the config. Create makes a short-lived RewardDescriber, whose Describe tries the
 * kinds one after another and hands over to a helper for most of them. Two kinds of failure are
 * kept apart: a known kind whose config record is missing gives empty details, while an unknown
 * kind gives nothing and a warning. The quantity is added at the end by Create, since it depends
 * on the options and not on the looks.
 */
#include "model/rewards/reward_details.h"

#include "config/entities/assets.h"
#include "config/entities/chests.h"
#include "config/entities/entity_common.h"
#include "config/entities/factions.h"
#include "config/entities/levels.h"
#include "config/entities/same_record.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "config/operations/live_records.h"
#include "config/operations/resources.h"
#include "config/operations/rewards.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance_roles.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_env.h"
#include "model/profile/player_profile.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;
using veskel::As;

// Fills in all but the quantity, kind by kind.
class RewardDescriber {
 public:
  // Holds references to the player and the options, so it must not outlive either. Create uses it
  // within a single expression.
  RewardDescriber(const PlayerProfile& player, const RewardDetailOptions& options)
      : player_(player), env_(GetQueryEnv(player)), options_(options) {}

  // An empty optional means that the kind itself isn't handled. A handled kind with a missing
  // record gives default details, which Create still returns, with a quantity if the kind is
  // counted.
  std::optional<RewardDetailObject> Describe(const config::BaseReward& reward) const;

 private:
  RewardDetailObject OfResource(ResourceType type, int32_t amount) const;
  RewardDetailObject OfChest(const config::ClientChestTemplate* chest) const;
  RewardDetailObject OfBoost(const config::BattleBoost* boost) const;
  RewardDetailObject OfTroop(const config::TroopUpgradePath* line, std::string_view lineId) const;
  RewardDetailObject OfTroopExperience(const config::AdminTroopXpReward& reward) const;
  RewardDetailObject OfRole(const config::AllianceRole* role) const;
  RewardDetailObject OfStonesRefill() const;

  const PlayerProfile& player_;
  const QueryEnv env_;
  const RewardDetailOptions& options_;
};

// Without a key of its own the description goes by that of the name.
RewardDetailObject DescribeByKeys(const std::string& id, std::string_view name,
                                  std::string_view description,
                                  const config::ScalingSprite* picture) {
  // A name key "core_a" without a description looks up "core_a_desc". If both keys are empty,
  // nothing is appended and the empty key is looked up as it is.
  const bool followsName = description.empty() && !name.empty();
  return {.id = id,
          .name = Lang::Tran(name),
          .description = Lang::Tran(followsName ? std::string(name) + "_desc" : description),
          .scalingSprite = picture};
}

RewardDetailObject DescribeCore(const config::PowerCoreTemplate* core) {
  if (!core) return {};
  return DescribeByKeys(core->id, core->name, core->description, core->uiImage());
}

RewardDetailObject DescribeBuilding(const config::BuildingTemplate* building) {
  if (!building) return {};
  return DescribeByKeys(building->id, GetName(building), GetDescription(building),
                        building->uiImage());
}

std::optional<RewardDetailObject> RewardDescriber::Describe(
    const config::BaseReward& reward) const {
  if (const auto* currency = As<config::CurrencyReward>(&reward)) {
    const config::Resource* resource = currency->resource.get();
    return resource ? OfResource(resource->type, resource->amount) : RewardDetailObject();
  }
  // Player experience has a reward type of its own but is shown like a resource, with the same
  // name pattern and icons.
  if (const auto* experience = As<config::PlayerXPReward>(&reward)) {
    return OfResource(ResourceType::PlayerXp, experience->xp);
  }
  if (const auto* chest = As<config::ChestReward>(&reward)) return OfChest(chest->chestId());
  if (const auto* boost = As<config::BattleBoosterReward>(&reward)) return OfBoost(boost->boost());
  // The line is chosen with the player's faction in mind. The id from the reward goes along so
  // that the log can name it when no line is found.
  if (const auto* troop = As<config::TroopUnlockReward>(&reward)) {
    return OfTroop(GetTroopUpgradePath(*troop, env_.userFaction), troop->troopUpgradePath_id);
  }
  if (const auto* experience = As<config::AdminTroopXpReward>(&reward)) {
    return OfTroopExperience(*experience);
  }
  if (const auto* role = As<config::AllianceRoleReward>(&reward)) return OfRole(role->role());
  if (const auto* core = As<config::PowerCoreReward>(&reward)) {
    return DescribeCore(core->powerCoreTemplate());
  }
  if (const auto* building = As<config::BuildingReward>(&reward)) {
    return DescribeBuilding(building->building());
  }
  // The id and texts come from the reward itself; there is no separate record to look up, so no
  // null check is needed.
  if (const auto* playerSwitch = As<config::SwitchReward>(&reward)) {
    return RewardDetailObject{.id = playerSwitch->playerSwitch_id,
                              .name = Lang::Tran(playerSwitch->switchDescription),
                              .scalingSprite = playerSwitch->uiImage()};
  }
  if (As<config::RefillStonesReward>(&reward)) return OfStonesRefill();
  // Only a title is set here; id, description and pictures stay empty.
  if (As<config::AllianceLeagueLevelReward>(&reward)) {
    return RewardDetailObject{.name = Lang::Tran("reward-title-leaguelevel", "League Promotion")};
  }
  return std::nullopt;
}

RewardDetailObject RewardDescriber::OfResource(ResourceType type, int32_t amount) const {
  RewardDetailObject details;
  details.name = GetResourceName(type);
  // With the fallback pattern, an amount of 1500 and the name "Gold" become "1,500 Gold". Without
  // forceAmount the name stands alone, for callers that show the number elsewhere.
  if (options_.forceAmount) {
    details.name = Lang::Tran("number-of-resource",
                              {{"Number", AddCommasToNumber(amount)}, {"Resource", details.name}},
                              "[Number] [Resource]");
  }
  details.description = Lang::Tran(GetResourceDescId(type));

  // Event points borrow the icon of the event that is visible now. With no such event, or an icon
  // that isn't valid, liveImage stays null and the ordinary portrait set below is what shows.
  if (type == ResourceType::EventPoints) {
    const auto* event = player_.Context().PointsEvents().GetCurrentVisiblePointsEvent();
    const liveconfig::LiveImage* icon = GetIconImage(event ? event->pointsVisual.get() : nullptr);
    if (IsValid(icon)) details.liveImage = icon;
  }
  details.scalingSprite = GetResourcePortrait(env_, type);
  // Set besides the portrait, as the last resort among the pictures. The null check matters, as a
  // resource may have no icon.
  if (const config::MavelAsset* icon = GetResourceIcon(env_, type)) details.spriteId = icon->id;
  return details;
}

RewardDetailObject RewardDescriber::OfChest(const config::ClientChestTemplate* chest) const {
  if (!chest) return {};
  // The faction in the options wins over the player's own, so that a chest can be shown as another
  // side would see it.
  const config::FactionConfig* shownAs = options_.faction ? options_.faction : env_.userFaction;
  const config::ChestFactionOverrides looks = GetChestDetails(env_, *chest, shownAs);
  const config::FactionConfig* promoted = GetChestFaction(looks);
  // Holds only when both factions are known and differ. If either is missing, the chest keeps its
  // usual picture.
  const bool isOtherSides = shownAs && promoted && !SameRecord(shownAs, promoted);
  ChestTexts texts = GetChestTexts(env_, looks);
  // The alternative picture is optional: a chest of the other side without one falls back to the
  // usual picture. The texts come from the same overrides, so they suit the faction chosen above.
  return {.name = std::move(texts.name),
          .description = std::move(texts.description),
          .scalingSprite = isOtherSides && looks.uiImageIfAltFaction() ? looks.uiImageIfAltFaction()
                                                                       : looks.uiImage()};
}

RewardDetailObject RewardDescriber::OfBoost(const config::BattleBoost* boost) const {
  if (!boost) return {};
  // The description has a placeholder for the strength of the boost, which depends on the player's
  // current level of it; it is therefore filled in here and not stored in the config.
  const config::BoostLevelTemplate* level = GetCurrentBoostLevel(env_, boost);
  return {.id = boost->id,
          .name = Lang::Tran(boost->name),
          .description = Lang::Tran(boost->description, {{"StatValue", GetStatText(level)}}),
          .scalingSprite = boost->uiImage(),
          .spriteId = boost->image_id};
}

RewardDetailObject RewardDescriber::OfTroop(const config::TroopUpgradePath* line,
                                            std::string_view lineId) const {
  // A troop is always shown as it looks at level 1. The line may be null here; it is read further
  // down only once a troop has been found, so GetTroopLevel has to give null for a null line.
  const config::TroopTemplate* troop = GetTroopLevel(env_.data, line, 1);
  if (!troop) {
    // The two messages tell a broken reference from a line that has no first level. lineId is
    // logged because the line itself may be null.
    Logger::Error(63, line ? "Missing level 1 troop for upgrade path" : "Missing upgrade path",
                  lineId);
    return {};
  }
  RewardDetailObject details = {.id = line->id, .scalingSprite = GetPortrait(troop)};
  // The name and description belong to the identity, not to the level; without one the troop still
  // has its id and portrait.
  if (const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop)) {
    details.name = Lang::Tran(identity->name);
    details.description = Lang::Tran(identity->description);
  }
  return details;
}

RewardDetailObject RewardDescriber::OfTroopExperience(
    const config::AdminTroopXpReward& reward) const {
  // Takes the id and portrait of the troop and replaces its texts. If the troop is missing, the
  // error is logged there and the title is still built, with an empty troop name.
  RewardDetailObject details = OfTroop(reward.troopUpgradePath(), reward.troopUpgradePath_id);
  // The troop's name is read for the replacement before the result overwrites it, so the old value
  // goes into the new title.
  details.name = Lang::Tran("troop-experience-title",
                            {{"amount", AddCommasToNumber(reward.xp)}, {"troop", details.name}},
                            "[amount] XP for [troop]");
  // The description was about the troop and would not fit an amount of experience.
  details.description.clear();
  return details;
}

RewardDetailObject RewardDescriber::OfRole(const config::AllianceRole* role) const {
  if (!role) return {};
  // Both texts depend on whether the player is female, so the same role can read differently for
  // two players.
  return {.id = role->id,
          .name = GetLocalisedRoleSingular(env_.data, role, player_.IsFemale()),
          .description = GetLocalisedRoleDesc(env_.data, role, player_.IsFemale()),
          .spriteId = role->icon_id};
}

RewardDetailObject RewardDescriber::OfStonesRefill() const {
  const auto* stones = GetResourceTemplateByType(env_.data, ResourceType::Stones);
  // No single config record stands behind a refill, so the id and keys are fixed. The stones'
  // template only lends its portrait and may be missing.
  RewardDetailObject details =
      DescribeByKeys("stones-refill", "stones-refill-title", "stones-refill-description",
                     stones ? stones->portrait() : nullptr);
  if (const auto* icon = GetResourceIcon(env_, ResourceType::Stones)) details.spriteId = icon->id;
  return details;
}

// These kinds are given or not given, with no amount to show, so their quantity stays at 0. A new
// kind is counted unless it is added here.
bool IsCounted(const config::BaseReward* reward) {
  return !As<config::TroopUnlockReward>(reward) && !As<config::SwitchReward>(reward) &&
         !As<config::RefillStonesReward>(reward) && !As<config::AllianceLeagueLevelReward>(reward);
}

}  // namespace

std::optional<RewardDetailObject> RewardDetailsFactory::Create(const PlayerProfile& player,
                                                               const config::BaseReward* reward,
                                                               const RewardDetailOptions& options) {
  if (!reward) return std::nullopt;
  // The describer is a temporary; the details own their strings, but their picture pointers refer
  // to records that live elsewhere.
  std::optional<RewardDetailObject> details = RewardDescriber(player, options).Describe(*reward);
  if (!details) {
    Logger::WarnCh(LogChannels::Reward, "Failed to find class for", veskel::ToJson(*reward));
  } else if (IsCounted(reward)) {
    // Three such rewards of 5 each give 15. Saturate is applied to the product before it is stored
    // in the 32-bit field.
    details->quantity = Saturate(options.count * GetQuantity(reward));
  }
  return details;
}

}  // namespace vorn
