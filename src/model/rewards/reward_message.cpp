/*
 * Builds the one-line text for a received reward from its own message key or a stock key for its
 * kind. Currency, boosters and league changes have stock texts; other kinds are logged and can
 * only use their own message. A currency or booster whose record is missing skips the stock text
 * without a warning and ends at the same last line.
 */
#include "model/rewards/reward_message.h"

#include "config/entities/query_env.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "foundation/logging/logger.h"
#include "foundation/text/number_text.h"
#include "records/config/reward.h"
#include "records/record.h"

namespace vorn {

using veskel::As;

std::string GetRewardMessage(const QueryEnv& env, const config::BaseReward& reward) {
  // Every lookup goes through here, so that each key may have a variant for a faction.
  const auto tran = [&env](std::string_view key, Replacements replacements = {},
                           std::optional<std::string_view> fallback = {}) {
    return env.texts->Tran(key, replacements, fallback, /*allowFactionLookup=*/true);
  };
  // The reward's own message gets the same replacements as the stock text, so it may use [Amount]
  // or [Currency] too. The English fallback goes only with the stock key.
  const auto ownOr = [&](std::string_view key, std::string_view fallback,
                         Replacements replacements = {}) {
    return reward.message.empty() ? tran(key, replacements, fallback)
                                  : tran(reward.message, replacements);
  };

  if (const auto* currency = As<config::CurrencyReward>(&reward)) {
    if (const config::Resource* resource = currency->resource.get()) {
      return ownOr("reward-resource-received", "[Amount] [Currency] received!",
                   {{"Currency", GetResourceName(resource->type)},
                    {"Amount", AddCommasToNumber(resource->amount)}});
    }
  } else if (const auto* booster = As<config::BattleBoosterReward>(&reward)) {
    if (const config::BattleBoost* boost = env.data.GetBoostById(booster->boost_id)) {
      return ownOr("reward-battle-booster-received", "Booster: [Booster] received!",
                   {{"Booster", tran(boost->name)}});
    }
  } else if (const auto* league = As<config::LeagueLevelReward>(&reward)) {
    // A level of 1 or more reads as a promotion, 0 or less as a demotion.
    return league->level >= 1 ? ownOr("reward-league-gained", "You were promoted in league!")
                              : ownOr("reward-league-lost", "You were demoted in league!");
  } else {
    Logger::WarnCh(LogChannels::Notification, "Unknown reward", veskel::ToJson(reward));
  }
  return reward.message.empty() ? std::string() : tran(reward.message);
}

}  // namespace vorn
