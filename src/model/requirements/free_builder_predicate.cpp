/*
 * Compares the number of builders in the home world with those in use plus those required, and
 * offers a way out when they fall short. Act picks the building whose work ends first and asks
 * whether to finish it; a yes leads to SkipWork, which has the price settled through
 * Requirements::Act before the work is skipped. With no work in progress, the dialog just tells
 * how many builders there are. One transaction id links the tracked event with the skip.
 */
#include "model/requirements/free_builder_predicate.h"

#include <algorithm>
#include <optional>

#include "config/entities/entity_common.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/user_profile.h"
#include "model/requirements/insufficient_event.h"
#include "model/requirements/requirements.h"

namespace vorn {
namespace {

// The first to be done; of several at once, the one that came first into the world.
std::optional<HomeBuilding> FindEarliestFinishing(const HomeWorld& world) {
  std::optional<HomeBuilding> earliest;
  for (const HomeBuilding& building : world.Buildings()) {
    if (!building.workInProgress) continue;
    // Strictly less, so with finish times 50, 30 and 30 the second building is kept and the third
    // does not replace it.
    if (!earliest || building.workFinishTime < earliest->workFinishTime) earliest = building;
  }
  return earliest;
}

// The order of the checks matters: work whose time has come is called done whatever its kind. Only
// after that do the flags tell an upgrade from a removal, and work with neither flag counts as
// construction.
std::string AskToFinish(const HomeBuilding& building, DateTime now) {
  const std::string name = Lang::Tran(GetName(building.building));
  if (building.workFinishTime <= now) {
    return Lang::Tran("finish-building-due", {{"BuildingName", name}},
                      "The [BuildingName] is done. Finish it to free its builder.");
  }
  if (building.beingUpgraded) {
    return Lang::Tran("finish-building-upgrade", {{"BuildingName", name}},
                      "Finish upgrading [BuildingName]?");
  }
  if (building.beingRemoved) {
    return Lang::Tran("finish-building-removal", {{"BuildingName", name}},
                      "Finish removing [BuildingName]?");
  }
  return Lang::Tran("finish-building-building", {{"BuildingName", name}},
                    "Finish building [BuildingName]?");
}

std::string DescribeBuilders(int32_t count) {
  switch (count) {
    case 0:
      return Lang::Tran("you-have-no-builders", "You have no builders!");
    case 1:
      return Lang::Tran("you-only-have-1-builder", "You only have one builder!");
    case 2:
      return Lang::Tran("you-only-have-2-builders", "You only have two builders!");
    default:
      return Lang::Tran("you-only-have-n-builders", {{"NumBuilders", std::to_string(count)}},
                        "You only have [NumBuilders] builders!");
  }
}

// Pays and then has the work done at once. Its price has fallen while he made up his mind.
void SkipWork(const RequirementContext& context, int32_t id, const std::string& transactionId,
              BasePredicate::Done done) {
  // Stays 0 if no building has this id any more. Otherwise the amount is read afresh here, not
  // taken from the dialog.
  config::Resource price{config::ResourceType::Premium, 0};
  for (const HomeBuilding& building : context.profile.World()->Buildings()) {
    if (building.id == id) price.amount = building.skipWorkCost;
  }
  // The callback may run after this function has returned. It copies the id and the transaction id
  // but refers to the profile, which therefore has to outlive the payment.
  Requirements::Act(price, context,
                    [&profile = context.profile, id, transactionId,
                     done = std::move(done)](RequirementActionResult result) {
                      UserProfile* user = profile.User();
                      if (result.success && user) {
                        user->Context().Actions().PayToSkipBuildingWork(*user, id, transactionId);
                      }
                      // The caller hears the result of the payment in either case, after the skip
                      // has been requested.
                      if (done) done(result);
                    });
}

}  // namespace

bool FreeBuilderPredicate::Evaluate(const RequirementContext& context) const {
  const HomeWorld* world = context.profile.World();
  if (!world) {
    Logger::Warn("No home base to look for free builders in, of player", context.profile.clide);
    return false;
  }
  // Added in 64 bits, so a huge number in the config cannot overflow. With 5 builders, 4 in use
  // and 1 required, 5 >= 5 holds; with 2 required, 5 >= 6 does not.
  return world->NumBuilders() >=
         int64_t{world->NumBuildersInUse()} + int64_t{Record().numberOfBuilders};
}

std::string FreeBuilderPredicate::GetShortMessage(const RequirementContext&) const {
  return Lang::Tran("no-free-builders", "No available builders");
}

void FreeBuilderPredicate::Act(const RequirementContext& context, Done done) const {
  const HomeWorld* world = context.profile.World();
  // Without a home world there is nothing to offer: the caller is told at once, and neither an
  // event nor a dialog follows.
  if (!world) return Report(done, {});
  const std::string transactionId = NewTransactionId(context);

  RequirementDialogData dialog;
  dialog.title = GetShortMessage(context);
  std::function<void(bool)> answer;
  if (const std::optional<HomeBuilding> building = FindEarliestFinishing(*world)) {
    dialog.desc = AskToFinish(*building, context.profile.Context().Now());
    dialog.building = building->building;
    // A price of 0 changes only the label of the button; the answer still goes through SkipWork.
    dialog.callToAction =
        building->skipWorkCost > 0 ? Lang::Tran("button-skip", "Skip") : Lang::Tran("overlay-free");
    dialog.resourceCost = {config::ResourceType::Premium, building->skipWorkCost};
    // Keeps the id instead of the building, because the world may change while the dialog is open.
    answer = [context, id = building->id, transactionId, done](bool pressed) {
      if (!pressed) return Report(done, {.cancelled = true});
      SkipWork(context, id, transactionId, done);
    };
  } else {
    dialog.desc = DescribeBuilders(world->NumBuilders());
    dialog.callToAction = Lang::Tran("button-ok");
    answer = [done](bool pressed) { Report(done, {.cancelled = !pressed}); };
  }
  TrackInsufficient(context, "Builder", 1, transactionId);
  context.profile.Context().Ui().ShowRequirement(dialog, std::move(answer));
}

}  // namespace vorn
