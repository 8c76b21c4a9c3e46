/*
 * Puts what a group of places earns into one line: texts joined by commas, then the amount and
 * icon of a resource. Of roles, league promotions and currencies the first one in the list counts,
 * while every chest is named. The line is hidden if nothing is left to show.
 */
#include "screens/together/contests/leaderboard_section_cell.h"

#include <fmt/ranges.h>

#include "config/game_data.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance_roles.h"
#include "model/contests/leagues.h"
#include "model/profile/user_profile.h"
#include "model/rewards/reward_details.h"
#include "records/record.h"
#include "session/session.h"
#include "ui/symbols/inline_icon_symbol.h"
#include "ui/symbols/resource_looks.h"

namespace vorn {
namespace {

// Goes by the order of the list and gives null if no reward is of that kind. The result points to
// the caller's reward and isn't a copy.
template <class Kind>
const Kind* FirstOf(const std::vector<const config::BaseReward*>& rewards) {
  for (const config::BaseReward* reward : rewards) {
    if (const auto* one = veskel::As<Kind>(reward)) return one;
  }
  return nullptr;
}

// A role may have a text of its own, and another one for a woman.
std::string RoleText(const config::AllianceRoleReward& reward) {
  const config::AllianceRole* role = reward.role();
  if (!role) return {};
  // For a role with the id "x" and a woman the key ends in "-x-female". If that key has no text,
  // the general one with the role's name is used.
  const std::string key = "reward-joinkingdom-" + role->id + (User().IsFemale() ? "-female" : "");
  if (Lang::HasTran(key)) return Lang::Tran(key);
  return Lang::Tran("reward-joinkingdom",
                    {{"role", GetLocalisedRoleSingular(Data(), role, User().IsFemale())}},
                    "Join a kingdom");
}

}  // namespace

void LeaderboardSectionCell::PopulateReward(const std::vector<const config::BaseReward*>& rewards) {
  std::vector<std::string> texts;
  if (const auto* role = FirstOf<config::AllianceRoleReward>(rewards)) {
    texts.push_back(RoleText(*role));
  }
  const auto* league = FirstOf<config::AllianceLeagueLevelReward>(rewards);
  // A level of 0 or less promises no promotion and adds no text.
  if (league && league->level > 0) {
    texts.push_back(Lang::Tran("kl-leaguepromote",
                               {{"league", GetAllianceLeagueName(league->level)}},
                               "Promote to [league]"));
  }
  for (const config::BaseReward* reward : rewards) {
    if (!veskel::As<config::ChestReward>(reward)) continue;
    texts.push_back(RewardDetailsFactory::Create(User(), reward)->name);
  }
  const std::string text = fmt::format("{}", fmt::join(texts, ", "));
  const auto* currency = FirstOf<config::CurrencyReward>(rewards);
  // Just the first currency reward is looked at. If it has no resource, the line is made of texts
  // alone.
  const bool pays = currency && currency->resource;
  inlineIcon_->Object().SetActive(pays || !text.empty());
  if (!pays) return inlineIcon_->Set("", text);
  // Texts "A" and "B" with 500 of a resource give "A, B & " and "500". Without texts the ampersand
  // goes too.
  inlineIcon_->Set(text.empty() ? "" : text + " & ", "",
                   AddCommasToNumber(currency->resource->amount));
  ShowResourceIcon(inlineIcon_->Icon(), currency->resource->type);
}

void LeaderboardSectionCell::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("inlineIcon", inlineIcon_);
}

REGISTER_COMPONENT(LeaderboardSectionCell);

}  // namespace vorn
