/*
 * Turns the rest of a script step into rewards. ReadRewards calls ReadReward until the step is
 * used up; the first word picks the reader, which takes the words and numbers it needs in order
 * and leaves the rest for the next reward. Each reader's result has passed through Linked, since
 * the ids are set here as bare text.
 */
#include "driver/read_rewards.h"

#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "records/record.h"
#include "session/session.h"

namespace vorn {
namespace {

template <class Reward>
veskel::Box<config::BaseReward> Linked(Reward reward) {
  veskel::Link(reward, Data().Root());
  return reward;
}

// The member pointer tells both the type of reward and the field for the id. A type with a
// quantity takes a number if one follows, else 1; for the others a number is left in the step.
template <class Reward>
veskel::Box<config::BaseReward> ReadThing(Step& step, std::string Reward::*id) {
  Reward reward;
  reward.*id = step.Word();
  if constexpr (requires { reward.quantity; }) {
    reward.quantity = RoundToInt(step.TakeNumber().value_or(1));
  }
  return Linked(std::move(reward));
}

// A second castle would stand beside the player's own.
veskel::Box<config::BaseReward> ReadBuilding(Step& step) {
  auto reward = ReadThing(step, &config::BuildingReward::building_id);
  const auto* building = dynamic_cast<config::BuildingReward&>(*reward).building();
  if (building && building->type == config::BuildingType::Castle) {
    throw StepFailure("a castle can't be given: begin with `given castle N`");
  }
  return reward;
}

veskel::Box<config::BaseReward> ReadExperience(Step& step) {
  config::AdminTroopXpReward reward;
  reward.troopUpgradePath_id = step.Word();
  reward.xp = RoundToInt(step.Number());
  return Linked(std::move(reward));
}

veskel::Box<config::BaseReward> ReadCurrency(Step& step) {
  const std::string name = step.Word();
  for (const config::ResourceTemplate& kind : Data().resourceTemplates) {
    // For `gold` this looks for the name id "resource-gold".
    if (GetResourceNameId(kind.type) != "resource-" + name) continue;
    config::CurrencyReward reward;
    reward.resource.Ensure().type = kind.type;
    reward.resource->amount = RoundToInt(step.Number());
    // The word is optional and follows the amount, as in `gold 500 stashed`.
    reward.stashed = step.Take("stashed");
    return Linked(std::move(reward));
  }
  throw StepFailure('"' + name + "\" is no kind of reward");
}

veskel::Box<config::BaseReward> ReadReward(Step& step) {
  if (step.Take("boost")) return ReadThing(step, &config::BattleBoosterReward::boost_id);
  if (step.Take("building")) return ReadBuilding(step);
  if (step.Take("chest")) return ReadThing(step, &config::ChestReward::chestId_id);
  if (step.Take("core")) return ReadThing(step, &config::PowerCoreReward::powerCoreTemplate_id);
  if (step.Take("troop")) return ReadThing(step, &config::TroopUnlockReward::troopUpgradePath_id);
  if (step.Take("experience")) return ReadExperience(step);
  // Comes last, as the names of currencies depend on the config; the words above take precedence.
  return ReadCurrency(step);
}

}  // namespace

std::vector<veskel::Box<config::BaseReward>> ReadRewards(Step& step) {
  std::vector<veskel::Box<config::BaseReward>> rewards;
  do {
    rewards.push_back(ReadReward(step));
  } while (!step.AtEnd());
  return rewards;
}

}  // namespace vorn
