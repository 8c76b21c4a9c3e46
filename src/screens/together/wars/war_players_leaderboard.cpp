/*
 * Ranks the fighters of each side of a war by points and puts them in a table, the first of one
 * side next to the first of the other. A running war enters through Setup, which subscribes to the
 * stage and draws again on its news; a past one enters through ShowPast, which builds the progress
 * from the contest's record. Both lead to Show, which pairs the fighters into rows, and from there
 * to ShowRows. The table's callback reads rows_ and initialMorale_ from the panel, so both must be
 * up to date before the table draws.
 */
#include "screens/together/wars/war_players_leaderboard.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/contests/war_stages.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_name.h"
#include "records/config/meta.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/wars/raid_strike_component.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

constexpr uint32_t kUsualMorale = 5;

using Players = std::vector<WarProgress::Player>;

// Sorts a copy, so the side keeps its own order. Points count first and the clide breaks ties,
// both descending, which keeps equal fighters from swapping places between refreshes: 50 "b" comes
// before 50 "a", and both before 40 "c". A null side gives an empty list.
Players ByPoints(const WarProgress::Side* side) {
  if (!side) return {};
  Players players = side->playerProgress;
  std::ranges::sort(players, std::greater(), [](const WarProgress::Player& player) {
    return std::pair<int32_t, const std::string&>(player.points, player.clide);
  });
  return players;
}

// Whoever has a role that no longer counts has the one that everybody has.
const config::AllianceRole* GetCountingRole(const std::string& roleId) {
  const config::AllianceRole* role = Data().GetAllianceRoleConfigById(roleId);
  const config::AllianceRole* common = GetDefaultRole(Data());
  // An unknown id gives null. A disabled role is still returned if there is no default one to take
  // its place.
  return role && role->roleIsDisabled && common ? common : role;
}

// The rival's icon is reached through the user's own faction. If that one has no rival, both sides
// get the same icon; without a faction there is none.
const config::MavelAsset* GetMarkOfSide(bool isRival) {
  const config::FactionConfig* faction = User().Faction().Faction();
  if (faction && isRival && faction->rivalFaction()) faction = faction->rivalFaction();
  return faction ? faction->simpleIcon() : nullptr;
}

}  // namespace

// ---- A fighter ----

void WarFighterSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("fighter", fighter_);
  settings.Require("name", name_);
  settings.Require("role", role_);
  settings.Require("score", score_);
  settings.Require("roleIcon", roleIcon_);
  settings.Require("morale", morale_);
  settings.Require("emblem", emblem_);
  settings.Add("strikes", strikes_);
  settings.Add("isRival", isRival_);
  settings.Add("color", color_);
  settings.Add("colorWhenAlone", colorWhenAlone_);
}

void WarFighterSymbol::Show(const WarProgress::Player* fighter, int32_t initialMorale,
                            bool hasOpponent, bool hasLeft) {
  // For nobody the half is hidden and nothing else is touched, so its widgets keep their old
  // values until a fighter is shown again.
  fighter_->SetActive(fighter);
  if (!fighter) return;
  // The user may have changed his since it began.
  const bool isUser = fighter->clide == User().clide;
  name_->SetText(ShownName(isUser ? User().Name() : fighter->name));
  PopulateUtil::Populate(score_, fighter->points);
  name_->SetColor(hasOpponent ? color_ : colorWhenAlone_);
  score_->SetColor(hasOpponent ? color_ : colorWhenAlone_);
  // Only a morale below the initial one is divided, so the bar never exceeds 1: 2 of 5 gives 0.4,
  // while 6 of 5 gives 1. The casts are needed because a division of integers would give 0 for 2
  // of 5.
  morale_->SetValue(fighter->morale < initialMorale
                        ? static_cast<float>(fighter->morale) / static_cast<float>(initialMorale)
                        : 1);
  if (isUser) {
    emblem_->Setup(User());
  } else {
    emblem_->SetPersonalAvatar(fighter->flag ? fighter->flag->avatar_id : "", fighter->clide);
  }
  // Both branches set the icon and the text, so that nothing remains of the role of a fighter
  // shown here before.
  if (hasLeft) {
    PopulateUtil::Activate(roleIcon_, "");
    role_->SetText(Lang::Tran("war-fighter-left"));
  } else {
    ShowRole(*fighter);
  }
}

void WarFighterSymbol::ShowRole(const WarProgress::Player& fighter) {
  const config::AllianceRole* role = GetCountingRole(fighter.role);
  const config::MavelAsset* icon = role ? role->icon() : nullptr;
  // A role without an icon of its own gets the mark of the side's faction. Without a role, both
  // icon and text are emptied.
  if (role && !icon) icon = GetMarkOfSide(isRival_);
  PopulateUtil::Activate(roleIcon_, icon ? icon->id : "");
  role_->SetText(role ? GetLocalisedRoleSingular(Data(), role, IsFemale(Data(), fighter)) : "");
}

void WarFighterSymbol::ShowStrikes(int32_t left) {
  if (strikes_) strikes_->SetStrikes(left);
}

REGISTER_COMPONENT(WarFighterSymbol);

// ---- A row ----

void WarPlayersLeaderboardItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("left", left_);
  settings.Require("right", right_);
}

void WarPlayersLeaderboardItem::Repopulate(const Row& row, int32_t initialMorale) {
  // Beyond the end of the shorter side one half stays empty, and the other takes its colour for
  // standing alone.
  const bool isPair = row.left && row.right;
  left_->Show(row.left ? &*row.left : nullptr, initialMorale, isPair, row.leftIsGone);
  left_->ShowStrikes(row.strikesOfLeft);
  right_->Show(row.right ? &*row.right : nullptr, initialMorale, isPair);
}

REGISTER_COMPONENT(WarPlayersLeaderboardItem);

// ---- The table ----

void WarPlayersLeaderboardPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("table", table_);
}

// Keeps only the addresses of both arguments, so they have to outlive the panel's use of them.
// They are set before Refresh, which reads them without a check.
void WarPlayersLeaderboardPanel::Setup(const Alliance& own, WarContestStage& war) {
  alliance_ = &own;
  war_ = &war;
  onWar_.clear();
  onWar_.push_back(war.changed.Subscribe([this] { Refresh(); }));
  onWar_.push_back(war.progressUpdated.Subscribe([this] { Refresh(); }));
  Refresh();
}

void WarPlayersLeaderboardPanel::OnEnabled() {
  // However many changes came while the panel was hidden, they cost one refresh. The flag also
  // keeps an enabling before Setup away from Refresh, which would follow a null war_.
  if (std::exchange(refreshedWhileInactive_, false)) Refresh();
}

void WarPlayersLeaderboardPanel::Refresh() {
  refreshedWhileInactive_ = !IsActiveAndEnabled();
  if (refreshedWhileInactive_) return;
  const WarProgress& war = war_->Progress();
  // As soon as one side has forfeited, the table is emptied for both.
  if (std::ranges::any_of(war.Sides(), &WarProgress::Side::forfeited)) return ShowRows({});
  Show(war, war_->WarConfig(), /*isFought=*/!war_->IsExpired());
}

void WarPlayersLeaderboardPanel::ShowPast(const Alliance& own, const model::ContestTO& war) {
  alliance_ = &own;
  const auto* contest = Data().GetContestById(war.contestTemplateId);
  const auto* rules =
      contest ? veskel::As<config::AllianceWarConfig>(contest->contestConfig.get()) : nullptr;
  // If the contest's rules can't be found, one strike is assumed here, and Show falls back to
  // kUsualMorale.
  WarProgress progress(rules ? rules->maxStrikes : 1);
  if (war.warProgress) progress.SetSides(war.warProgress->warProgressItems);
  Show(progress, rules, /*isFought=*/false);
}

void WarPlayersLeaderboardPanel::Show(const WarProgress& war,
                                      const config::AllianceWarConfig* rules, bool isFought) {
  const auto isOwn = [this](const WarProgress::Side& side) {
    return WarProgress::IsOf(side, *alliance_);
  };
  const WarProgress::Side* own = Find(war.Sides(), isOwn);
  const Players left = ByPoints(own);
  // The opponent is found as a side that isn't the own one, so no id of the rival is needed.
  const Players right = ByPoints(Find(war.Sides(), std::not_fn(isOwn)));
  // As many rows as the larger side has fighters: 3 against 5 give 5 rows, the last two with an
  // empty left half.
  std::vector<WarPlayersLeaderboardItem::Row> rows(std::max(left.size(), right.size()));
  for (size_t i = 0; i < left.size(); ++i) {
    rows[i].left = left[i];
    // Following `own` is possible here because a null side gives no fighters, so the loop doesn't
    // run.
    rows[i].strikesOfLeft = war.GetStrikesLeftForNextNode(*own, left[i], isFought);
    // What he has won is taken off the total as long as the war lasts.
    const AllianceMembers& members = alliance_->Members();
    // An unloaded member list can't tell who has left; without that check everybody might be
    // marked as gone. A war that is over marks nobody.
    rows[i].leftIsGone = isFought && members.Loaded() && !members.Find(left[i].clide);
  }
  for (size_t i = 0; i < right.size(); ++i) rows[i].right = right[i];
  initialMorale_ = static_cast<int32_t>(rules ? rules->initialMorale : kUsualMorale);
  ShowRows(std::move(rows));
}

// News leave the list where the player has scrolled it to.
void WarPlayersLeaderboardPanel::ShowRows(std::vector<WarPlayersLeaderboardItem::Row> rows) {
  rows_ = std::move(rows);
  const auto count = static_cast<int32_t>(rows_.size());
  // With an unchanged count the cells are only filled anew, through the callback of the last
  // Populate, which finds the new rows in rows_. A change from 12 to 13 rows needs a new Populate,
  // and so does an empty list.
  if (count > 0 && count == table_->NumberOfCells()) return table_->Refresh();
  table_->Populate(count, [this](CellSlot& slot) {
    slot.Take<WarPlayersLeaderboardItem>().Repopulate(rows_[static_cast<size_t>(slot.Index())],
                                                      initialMorale_);
  });
}

REGISTER_COMPONENT(WarPlayersLeaderboardPanel);

}  // namespace vorn
