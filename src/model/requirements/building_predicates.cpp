/*
 * Checks requirements on the castle's level and on the buildings of a base, and makes such
 * requirements in code where no config record exists. The castle predicate compares levels, and
 * its remedy opens a dialog that can lead the player to the castle. The building predicate counts
 * what its selector matches, at home or on the canvas, and stops the count where more would change
 * nothing. The Create functions fill a record and let MakePredicate keep it beside its predicate.
 * A castle level of -1 means "never" all through: it comes out of CanBuildAnotherAtCastleLevel and
 * goes into the castle predicate.
 */
#include "model/requirements/building_predicates.h"

#include <algorithm>
#include <limits>

#include "config/entities/buildings.h"
#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_profile.h"
#include "model/requirements/ranges.h"
#include "model/requirements/requirement_world.h"
#include "model/requirements/world_predicates.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {
namespace {

// Both a value of minCastleLevel in records and a result of CanBuildAnotherAtCastleLevel, so the
// two uses have to keep the same number.
constexpr int32_t kNeverAllowed = -1;

// Asks for a minimum castle level. Its texts and its remedy treat -1 apart, since there is no
// level that the player could work towards.
class CastleLevelPredicate : public Predicate<config::CastleLevelRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    // Below 1 the castle isn't looked at: 0 and -2 hold for everybody, -1 for nobody.
    if (Record().minCastleLevel < 1) return Record().minCastleLevel != kNeverAllowed;
    return context.profile.CastleLevel() >= Record().minCastleLevel;
  }

  std::string GetShortMessage(const RequirementContext&) const override {
    if (Record().minCastleLevel == kNeverAllowed) {
      return Lang::Tran("reached-your-limit", "You have reached your limit");
    }
    return Lang::Tran("level-n-castle-required", {{"Level", LevelText()}},
                      "Level [Level] castle required");
  }

  std::string GetDescription(const RequirementContext&) const override {
    return Lang::Tran("level-n-castle-description", {{"Level", LevelText()}},
                      "Headquarters Level [Level]");
  }

  void Act(const RequirementContext& context, Done done) const override;

  int32_t GetGoalProgress() const override { return Record().minCastleLevel; }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return context.profile.CastleLevel();
  }

 private:
  std::string LevelText() const { return std::to_string(Record().minCastleLevel); }
  std::string Explain(const config::EntityTemplate* target) const;
};

// What the castle must reach for the target to be built, upgraded or removed.
std::string CastleLevelPredicate::Explain(const config::EntityTemplate* target) const {
  if (!target) {
    return Lang::Tran("you-need-to-upgrade-your-castle-to-level-n", {{"Level", LevelText()}},
                      "You need to upgrade your castle to level [Level].");
  }
  const std::string name = Lang::Tran(GetName(target));
  const auto explain = [&](std::string_view key, std::string_view fallback) {
    return Lang::Tran(key, {{"Level", LevelText()}, {"BuildingName", name}}, fallback);
  };
  // The level is tested before the kind, so an obstacle above level 1 gets the text about
  // upgrading, and the one about removing is left for the rest.
  if (target->level > 1) {
    return explain("you-need-to-upgrade-your-castle-to-level-n-to-upgrade",
                   "You need to upgrade your castle to level [Level] to upgrade this building.");
  }
  const auto* building = veskel::As<config::BuildingTemplate>(target);
  if (building && building->type == config::BuildingType::Obstacle) {
    return explain("you-need-to-upgrade-your-castle-to-level-n-to-remove",
                   "You need to upgrade your castle to level [Level] to remove a [BuildingName].");
  }
  // Comes after the obstacle test, so a limit of -1 on an obstacle still gets the text about
  // removing it.
  if (Record().minCastleLevel < 0) {
    return explain("castle-unable-to-support", "You cannot have any more [BuildingName]");
  }
  return explain("you-need-to-upgrade-your-castle-to-level-n-to-build",
                 "You need to upgrade your castle to level [Level] to build a [BuildingName].");
}

void CastleLevelPredicate::Act(const RequirementContext& context, Done done) const {
  const ModelContext& model = context.profile.Context();
  RequirementDialogData dialog;
  dialog.title = GetShortMessage(context);
  dialog.desc = Explain(context.target);

  std::optional<HomeBuilding> castle;
  // For -1 the castle stays unset, so the dialog offers no way to it and shows no picture of it.
  if (Record().minCastleLevel != kNeverAllowed) {
    if (model.Ui().CanPointToBuilding()) dialog.callToAction = Lang::Tran("showme", "Show Me");
    if (const HomeWorld* world = context.profile.World()) {
      for (const HomeBuilding& building : world->Buildings()) {
        if (GetBuildingType(*building.building) != config::BuildingType::Castle) continue;
        // A copy, because the dialog's callback uses it after this loop and its reference are
        // gone.
        castle = building;
        break;
      }
    }
  }
  if (castle && castle->building->buildingUpgradePath()) {
    // Looks up the castle at the level the requirement asks for, not at its present one.
    dialog.building = GetBuildingLevel(model.Data(), *castle->building->buildingUpgradePath(),
                                       Record().minCastleLevel);
    if (dialog.building) dialog.dialog = model.Data().UIConfig().imageResourceRequirementDialog();
  }

  // Nothing can be done at once, so it is never a success; what can never be done is given up.
  const bool isHopeless = Record().minCastleLevel == kNeverAllowed;
  // The callback doesn't capture the predicate, which may be gone by the time the player answers.
  // It takes copies of what it needs and a reference to the model.
  model.Ui().ShowRequirement(dialog, [&model, castle, isHopeless, done](bool pressed) {
    if (pressed && castle) model.Ui().PointToBuilding(castle->id);
    // For level 5, pressing the button reports neither success nor cancellation, and closing the
    // dialog reports a cancellation. For -1 both are cancellations.
    Report(done, {.cancelled = isHopeless || !pressed});
  });
}

// Holds when the number of matching buildings lies in the wanted range, or when there is at least
// one if no range is set. The same capped count feeds the progress bar.
class BuildingPredicate : public Predicate<config::BuildingRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const int32_t count = GetNumMatching(context);
    return Record().quantityRequired ? IsInRange(Record().quantityRequired, count) : count > 0;
  }

  std::string GetShortMessage(const RequirementContext& context) const override;

  int32_t GetGoalProgress() const override {
    return Record().quantityRequired ? Record().quantityRequired->min : 1;
  }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return GetNumMatching(context);
  }

 private:
  // Counts no further than decides the matter.
  int32_t GetNumMatching(const RequirementContext& context) const {
    constexpr int32_t kNoLimit = 99;  // a maximum of this or more
    int32_t stopCount = 1;
    if (const auto& range = Record().quantityRequired) {
      // For 2 to 4 the count stops at 5, enough to show that there are too many. For 3 to 99 it
      // stops at 3, as more can't spoil the answer. Adding 1 can't overflow, because only a
      // maximum below 99 gets here.
      stopCount = range->max < kNoLimit ? range->max + 1 : range->min;
    }
    // A range with a negative bound could give a negative limit; raising it to 0 keeps the count
    // from going below zero.
    return std::min(CountAll(context), std::max(stopCount, 0));
  }

  int32_t CountAll(const RequirementContext& context) const {
    // Used for a record without a selector. Both states are set to DontCare so that buildings
    // still being worked on are counted too.
    static const config::BuildingSelector kAny = [] {
      config::BuildingSelector any;
      any.underConstruction = any.readyToFinish = config::BooleanOrDontCare::DontCare;
      return any;
    }();
    const config::BuildingSelector& selector = Record().selector ? *Record().selector : kAny;
    if (Record().onCanvas) {
      if (const RequirementWorld* world = GetWorld(context)) return world->CountBuildings(selector);
    } else if (const HomeWorld* world = context.profile.World()) {
      return world->CountMatching(selector);
    }
    // Either branch ends here when its world is missing; the other world is never counted instead.
    // The 0 then reads as owning none.
    Logger::WarnCh(LogChannels::Actions, "No world to count buildings in for", Record().id);
    return 0;
  }
};

std::string BuildingPredicate::GetShortMessage(const RequirementContext&) const {
  const config::BuildingSelector* selector = Record().selector.get();
  // Only a record that names a line of buildings has a text, since there is no name to show
  // otherwise.
  if (!selector || !selector->upgradePath()) return {};
  std::string name = Lang::Tran(selector->upgradePath()->name);
  // A minimum of level 1 asks for no more than the building itself, so the level is left out.
  if (selector->levelRange && selector->levelRange->min > 1) {
    const std::string level = std::to_string(selector->levelRange->min);
    name = Lang::Tran("building-name-level", {{"BuildingName", name}, {"LevelNumber", level}},
                      "[BuildingName] Level [LevelNumber]");
  }
  // A goal of 0 or 1 gets the wording without a number.
  if (GetGoalProgress() < 2) {
    return Lang::Tran("requires-building", {{"BuildingName", name}}, "Requires [BuildingName]");
  }
  return Lang::Tran("requires-n-of-building",
                    {{"BuildingName", name}, {"NumberRequired", std::to_string(GetGoalProgress())}},
                    "Requires [BuildingName] x[NumberRequired]");
}

// Asks about the target, not about the base. An empty list admits every building, but a target
// that isn't a building still fails.
class IsBuildingPredicate : public Predicate<config::IsBuildingRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const auto* building = veskel::As<config::BuildingTemplate>(context.target);
    if (!building) return false;
    return Record().buildingUpgradePath_id.empty() ||
           Contains(Record().buildingUpgradePath_id, building->buildingUpgradePath_id);
  }
};

// The castle level from which the base may have one more building of that line: 0 when it always
// may, -1 when it never may.
int32_t CanBuildAnotherAtCastleLevel(const HomeWorld* world,
                                     const config::BuildingTemplate& building) {
  const config::BuildingUpgradePath* line = building.buildingUpgradePath();
  if (!line) return 0;
  // Without a home world nothing is built yet, so the count is 0.
  const int32_t count = world ? world->CountByUpgradePath(*line) : 0;
  // The list is indexed by castle level, and the place of the first maximum above the count is the
  // answer. With maximums 0, 1, 1, 2 a count of 0 gives level 1, a count of 1 gives level 3, and a
  // count of 2 finds none and gives -1.
  const int32_t* allowed =
      Find(line->maximumPerCastleLevel, [count](int32_t maximum) { return count < maximum; });
  if (!allowed) return kNeverAllowed;
  return static_cast<int32_t>(allowed - line->maximumPerCastleLevel.data());
}

}  // namespace

void RegisterBuildingPredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<CastleLevelPredicate>(add);
  AddPredicate<BuildingPredicate>(add);
  AddPredicate<IsBuildingPredicate>(add);
}

PredicatePtr CreateCastleLevelPredicate(int32_t castleLevel) {
  config::CastleLevelRequirement record;
  record.minCastleLevel = castleLevel;
  // The predicate only refers to its record, so the local one is moved into the object that
  // MakePredicate allocates for both.
  return MakePredicate<CastleLevelPredicate>(std::move(record));
}

PredicatePtr CreateCastleLevelPredicateForAnother(const config::BuildingTemplate& building,
                                                  const PlayerProfile& profile) {
  const int32_t level = CanBuildAnotherAtCastleLevel(profile.World(), building);
  // Only 0 means no requirement. A -1 goes on and becomes a predicate that never holds.
  return level == 0 ? nullptr : CreateCastleLevelPredicate(level);
}

PredicatePtr CreateBuildingPredicate(const config::BuildingUpgradePath* upgradePath,
                                     int32_t minLevel) {
  config::BuildingRequirement record;
  config::BuildingSelector& selector = record.selector.Ensure();
  // Sets the id and the pointer together, so that a reader of either finds the same line.
  veskel::SetReference(selector.upgradePath_id, selector.upgradePath_, upgradePath);
  // Open at the top, so a building that has outgrown the level still counts. No quantity is set,
  // so one building is enough.
  selector.levelRange = config::IntRange{minLevel, std::numeric_limits<int32_t>::max()};
  return MakePredicate<BuildingPredicate>(std::move(record));
}

}  // namespace vorn
