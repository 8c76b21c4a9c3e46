/*
 * Answers the questions of a PlayerPort from the live model. The lambdas hold the context by
 * reference and look things up on each call, so the context must outlive the port.
 */
#include "model/context/make_player_port.h"

#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/progress_predicates.h"
#include "model/requirements/requirements.h"

namespace vorn {

PlayerPort MakePlayerPort(ModelContext& context) {
  PlayerPort port;
  port.passes = [&context](const config::RequirementTemplate& requirement) {
    return Requirements::Eval(&requirement, context);
  };
  port.faction = [&context] { return GetUserFaction(context); };
  port.pointsName = [&context] { return context.PointsEvents().GetCurrentPointsName(); };
  port.chestHasRewards = [&context](const config::ShopChestItem& offer) {
    // Without a user nothing can have been used up, so the chest counts as having rewards.
    return !context.user || HasRewardsLeft(*context.user, offer);
  };
  port.whenOutOfBattle = [&context](std::function<void()> callback) {
    // With no user, or an empty clide, the callback runs at once instead of being queued.
    if (!context.user || context.user->clide.empty()) return callback();
    context.Ui().QueueNonBattle(std::move(callback), {}, PlayerUi::Priority::CoversNothing);
  };
  return port;
}

}  // namespace vorn
