/*
 * Turns things of the game into a Portrait, which names a picture and often a model to fall back
 * on, or into a bare ModelPortrait. The overloads lean on one another: rewards, quests and avatars
 * find the building, troop, combiner or core behind them and pass it on, until an overload reads
 * sprite and prefab ids from the config. Nothing is loaded here; the results are ids and pointers
 * into config records, so those records must outlive them. Several answers depend on the current
 * user's faction, so they can differ between users.
 */
#include "screens/shared/portraits/portrait.h"

#include "config/entities/assets.h"
#include "config/entities/entity_common.h"
#include "config/entities/factions.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "config/operations/live_records.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/rewards/reward_details.h"
#include "records/config/action.h"
#include "records/config/live.h"
#include "records/config/meta.h"
#include "records/config/requirement.h"
#include "records/record.h"
#include "session/session.h"

namespace vorn {
namespace {

// The prefab is looked up for the current user's environment and the given faction. Without one
// the id stays empty, which makes the result false as a bool; callers rely on that to try
// something else.
ModelPortrait ModelOfEntity(const config::EntityTemplate* entity,
                            const config::FactionConfig* faction, Shot shot) {
  const config::MavelAsset* model = GetPrefab(GetQueryEnv(User()), entity, faction);
  return {model ? model->id : "", shot};
}

ModelPortrait ModelOfShuttle(const config::BuildingTemplate& building,
                             const config::FactionConfig* faction) {
  for (const config::ShuttleTemplate* shuttle : building.providesShuttles()) {
    // Entries that don't resolve are skipped, so the first usable shuttle counts and not simply
    // the first in the list.
    if (!shuttle || !shuttle->shuttleTemplate()) continue;
    ModelPortrait model = ModelOfEntity(shuttle->shuttleTemplate(), faction, Shot::kFigure);
    model.faction = faction;
    return model;
  }
  return {};
}

// The line's first level, or else the first building of the tag.
const config::BuildingTemplate* FindWanted(const config::BuildingSelector* selector) {
  if (!selector) return nullptr;
  // An upgrade path takes precedence over a tag, even if it has no level 1 and the result is null.
  if (selector->upgradePath()) return GetBuildingLevel(Data(), *selector->upgradePath(), 1);
  if (selector->tag.empty()) return nullptr;
  return Find(Data().buildings,
              [selector](const auto& building) { return HasTag(&building, selector->tag); });
}

// The enemy's base, what has to be built, or one of the user's own people.
Portrait PortraitOfGoal(const config::RequirementTemplate* goal) {
  if (const auto* campaign = veskel::As<config::CampaignCompleteRequirement>(goal)) {
    return PortraitOf(campaign->campaign());
  }
  const config::FactionConfig* faction = User().Faction().Faction();
  // Without a faction there are no troops to choose from, and the goal ends up with an empty
  // portrait at the last line.
  if (const auto* troops = veskel::As<config::TroopRequirement>(goal); troops && faction) {
    const config::TroopClass* wanted = troops->troopClassRequired();
    const auto* fits = Find(faction->seededTroops(), [wanted](const config::TroopTemplate* troop) {
      // A requirement that names no class is met by the first seeded troop.
      return !wanted || GetTroopClass(troop) == wanted;
    });
    // With just a model set, the portrait is photographed as a whole figure, unlike the bust that
    // PortraitOf gives for a troop.
    return {.model = ModelOf(fits ? *fits : nullptr)};
  }
  if (veskel::As<config::CombinerRequirement>(goal)) {
    const auto* ours = Find(Data().combinerIdentities, [faction](const auto& combiner) {
      return combiner.faction() == faction;
    });
    return {.model = ModelOf(ours)};
  }
  const auto* buildings = veskel::As<config::BuildingRequirement>(goal);
  // Any other kind of goal arrives here with a null selector, and so gives an empty portrait.
  return PortraitOf(FindWanted(buildings ? buildings->selector.get() : nullptr));
}

}  // namespace

// ---- Pictures ----

Portrait PortraitOf(const config::MavelAsset* sprite) {
  return sprite ? Portrait{.spriteId = sprite->id} : Portrait();
}

Portrait PortraitOf(const config::ScalingSprite* picture) {
  // The bounds go along with the sprite id because they describe that very picture.
  return picture ? Portrait{.spriteId = picture->sprite_id, .bounds = picture->bounds} : Portrait();
}

Portrait PortraitOf(const liveconfig::LiveImage* image) {
  if (!image) return {};
  return {.url = image->url, .spriteId = image->sprite, .bounds = image->bounds};
}

// ---- Things ----

Portrait PortraitOf(const config::BuildingTemplate* building,
                    const config::FactionConfig* faction) {
  if (!building) return {};
  Portrait portrait = PortraitOf(building->uiImage());
  portrait.model = ModelOfShuttle(*building, faction);
  // A shuttle comes before the building's own model here, while ModelOf tries them the other way
  // round. A hangar with both is thus pictured by its shuttle but shown in 3D as itself.
  if (!portrait.model) portrait.model = ModelOf(building, faction);
  return portrait;
}

Portrait PortraitOf(const config::TroopTemplate* troop) {
  // The level doesn't matter for the picture: troops of one line share its portrait.
  return PortraitOf(troop ? troop->troopUpgradePath() : nullptr);
}

Portrait PortraitOf(const config::TroopUpgradePath* line) {
  if (!line) return {};
  const config::TroopIdentityTemplate* identity = line->troopIdentity();
  // The identity's sprite is preferred to the line's. Either way the line's prefab is added as a
  // bust, for when neither names a picture.
  Portrait portrait = identity && identity->portraitSprite()
                          ? PortraitOf(identity->portraitSprite())
                          : PortraitOf(line->portrait());
  portrait.model = {line->troopPrefab_id, Shot::kBust};
  return portrait;
}

Portrait PortraitOf(const config::TroopIdentityTemplate* identity) {
  if (!identity) return {};
  // With a sprite of its own the identity gets no model; without one, the upgrade path supplies
  // both picture and model.
  if (identity->portraitSprite()) return PortraitOf(identity->portraitSprite());
  return PortraitOf(GetMinimumUpgradePath(Data(), *identity, 0));
}

Portrait PortraitOf(const config::CombinerIdentity* combiner) {
  if (!combiner) return {};
  return {.spriteId = combiner->portraitSprite_id,
          .model = {combiner->troopPrefab_id, Shot::kBust}};
}

Portrait PortraitOf(const config::PowerCoreTemplate* core) {
  if (!core) return {};
  Portrait portrait = core->uiImage() ? PortraitOf(core->uiImage()) : PortraitOf(core->icon());
  portrait.model = ModelOf(core);
  return portrait;
}

Portrait PortraitOf(const config::BaseReward* reward, const RewardDetailObject& details) {
  // A valid live image ends the search, so neither the config's picture nor the reward's own
  // contents are looked at.
  if (IsValid(details.liveImage)) return PortraitOf(details.liveImage);
  Portrait portrait = PortraitOf(details.scalingSprite);
  // The plain sprite id only fills a gap; a scaling sprite that is set keeps its id and bounds.
  if (portrait.spriteId.empty()) portrait.spriteId = details.spriteId;
  if (!portrait.spriteId.empty()) return portrait;

  if (const auto* troop = veskel::As<config::TroopUnlockReward>(reward)) {
    // The line is looked up for the user's faction, so one unlock reward can show different troops
    // to different users.
    return PortraitOf(GetTroopUpgradePath(*troop, GetQueryEnv(User()).userFaction));
  }
  if (const auto* experience = veskel::As<config::AdminTroopXpReward>(reward)) {
    return PortraitOf(experience->troopUpgradePath());
  }
  if (const auto* building = veskel::As<config::BuildingReward>(reward)) {
    return PortraitOf(building->building());
  }
  const auto* core = veskel::As<config::PowerCoreReward>(reward);
  // A reward of no kind handled above passes null on and comes out empty.
  return PortraitOf(core ? core->powerCoreTemplate() : nullptr);
}

Portrait PortraitOf(const config::QuestTemplate* quest) {
  // A null quest and a quest with an icon are both settled here, so the code below can use the
  // quest freely.
  if (!quest || quest->icon()) return PortraitOf(quest ? quest->icon() : nullptr);
  const auto* task = veskel::As<config::RequirementQuest>(quest);
  const Portrait goal = PortraitOfGoal(task ? task->requirement() : nullptr);
  // A goal counts only if it yields a picture or a model; otherwise the actions get their chance.
  if (goal) return goal;
  for (const auto& action : quest->showActions) {
    const auto* here = veskel::As<config::HighlightBuildingAction>(action.get());
    // The first highlight whose selector finds a building decides, and later actions are not
    // looked at.
    if (const auto* building = here ? FindWanted(here->selector.get()) : nullptr) {
      return PortraitOf(building);
    }
  }
  return {};
}

Portrait PortraitOf(const config::CampaignGroup* campaign) {
  if (!campaign) return {};
  const auto* ofFaction = Resolve(campaign->uiImageByFaction, User().Faction().Faction());
  // The general picture stands in when the faction has no entry of its own, or the user has no
  // faction that matches.
  return PortraitOf(ofFaction ? ofFaction : campaign->uiImage());
}

// ---- Avatars ----

bool HasAvatar(std::string_view avatarId) {
  // These are the same three lookups that PortraitOfAvatar makes, and the two must stay in step.
  // True means that the record exists, not that it has a picture.
  return Data().GetTroopIdentityById(avatarId) || Data().GetCombinerIdentityById(avatarId) ||
         Data().GetAvatarById(avatarId);
}

Portrait PortraitOfAvatar(std::string_view avatarId) {
  // Troops are tried first, then combiners, then avatar records, so an id found in two tables
  // takes the earlier one.
  if (const auto* troop = Data().GetTroopIdentityById(avatarId)) return PortraitOf(troop);
  if (const auto* combiner = Data().GetCombinerIdentityById(avatarId)) return PortraitOf(combiner);
  const config::AvatarTemplate* avatar = Data().GetAvatarById(avatarId);
  if (!avatar) return {};
  return avatar->image() ? PortraitOf(avatar->image()) : PortraitOf(avatar->troopIdentity());
}

// ---- Models ----

ModelPortrait ModelOf(const config::BuildingTemplate* building,
                      const config::FactionConfig* faction) {
  if (!building) return {};
  ModelPortrait model = ModelOfEntity(building, faction, Shot::kBuilding);
  // The shuttle goes back without a building or the line's zoom, since both belong to the
  // building's own model.
  if (!model) return ModelOfShuttle(*building, faction);
  model.building = building;
  if (const auto* line = building->buildingUpgradePath()) model.zoom = line->ui3DPortraitScale;
  return model;
}

ModelPortrait ModelOf(const config::TroopTemplate* troop) {
  return troop ? ModelOfEntity(troop, nullptr, Shot::kFigure) : ModelPortrait();
}

ModelPortrait ModelOf(const config::CombinerIdentity* combiner) {
  if (!combiner) return {};
  // The detailed prefab is preferred, provided that it resolves and not just that an id is set.
  // The shot stays at its default, the whole figure.
  return {combiner->detailPrefab() ? combiner->detailPrefab_id : combiner->troopPrefab_id};
}

ModelPortrait ModelOf(const config::PowerCoreTemplate* core) {
  // For null the id is empty, so the result is false even though its shot is set.
  return {.modelId = core ? core->prefab3D_id : "", .shot = Shot::kItem, .core = core};
}

}  // namespace vorn
