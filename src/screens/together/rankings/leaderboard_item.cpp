/*
 * Fills one row of a ranking from a player's record, a tournament entry, a member of the user's
 * alliance or an alliance. Each Populate gathers what its source knows and passes it to Show,
 * which sets the common parts and hides the optional ones; only afterwards may it turn on what is
 * special to its kind, or Show would undo it. The board's type in type_ decides how scores appear,
 * so it must be right before a row is filled. Taps run whatever callback the last filling left.
 * The functions at the end tell what a type of board counts and whom it ranks.
 */
#include "screens/together/rankings/leaderboard_item.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/collections/player_collections.h"
#include "model/contests/leagues.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/profile/player_info.h"
#include "model/profile/player_name.h"
#include "records/net/contest.h"
#include "screens/home/visit_question.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/together/alliance/alliance_profile_dialog.h"
#include "screens/together/alliance/kick_member.h"
#include "screens/together/rankings/place_symbol.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {

using config::LeaderboardType;
using config::ResourceType;
using SceneObjectUtils::SetActiveIfExists;

namespace {

constexpr float kFadedAlpha = 0.5f;

std::string RoleName(const AllianceMember& member) {
  return GetLocalisedRoleSingular(Data(), member.Role(), member.IsFemale());
}

const config::MavelAsset* RoleIcon(const AllianceMember& member) {
  return member.Role() ? member.Role()->icon() : nullptr;
}

// In mocked play he has no id, and everybody else has one.
bool IsUser(const std::string& clide) {
  return clide == User().clide;
}

// Null means either that the user has no alliance or that the player isn't in it.
const AllianceMember* FindAlly(const std::string& clide) {
  const Alliance* alliance = User().GetAlliance();
  return alliance ? alliance->Members().Find(clide) : nullptr;
}

bool IsByStreak(LeaderboardType type) {
  return type == LeaderboardType::EliteLeaderboardByStreak ||
         type == LeaderboardType::EliteLeaderboardByStreakAllTime;
}

// Nothing on the user's own row.
std::function<void()> VisitTo(const std::string& name, const std::string& clide) {
  // An empty function also makes the row impossible to tap, as SetOnClickCallback goes by it.
  if (clide.empty() || IsUser(clide)) return {};
  // Name and id are captured as copies, since the record behind the row may be gone by the time of
  // the tap.
  return [name, clide] { AskPlayerVisit(name, clide); };
}

}  // namespace

// ---- Players ----

void LeaderboardItem::Populate(const model::PlayerLeaderBoardItemTO& item, int32_t positionIndex,
                               const PlayerRowOptions& options) {
  const model::ProfileTO* profile = item.player ? item.player->profile.get() : nullptr;
  // The item's own id comes first and the profile's stands in for it. What follows, from finding
  // the ally to the visit, goes by this one id.
  const std::string& clide = item.clide.empty() && profile ? profile->clide : item.clide;
  const AllianceMember* ally = FindAlly(clide);
  Entry entry{.name = profile ? profile->name : item.playerName, .isOwn = IsUser(clide)};
  if (profile) entry.faction = Data().GetFactionConfigById(profile->faction);

  // An alliance on the item itself wins over the one in the player's record. Without a player
  // there is only the item's, which may be null.
  const auto& alliance = item.alliance || !item.player ? item.alliance : item.player->alliance;
  // Among members of one alliance its name would be the same on each row, so it is left out.
  if (alliance && !options.ofMembers) entry.about = alliance->name;
  if (ally) {
    // The role follows the alliance's name after a comma, as in "Wolves, Officer", or stands alone
    // if there is no name.
    entry.about += (entry.about.empty() ? "" : ", ") + RoleName(*ally);
    entry.aboutIcon = RoleIcon(*ally);
  }
  const config::PersonalFlag* flag = profile ? profile->flag.get() : nullptr;
  if (entry.isOwn) {  // what a record of him says is as of the login
    flag = User().Info().Flag();
    // The first source that applies is used: live data for the user, then the player's record,
    // then the score if the board itself ranks collections, and last what the alliance knows of
    // its member.
    entry.collectionPoints = User().Collections().Points();
  } else if (item.player && item.player->collections) {
    entry.collectionPoints = item.player->collections->points;
  } else if (type_ == LeaderboardType::CollectionPointsLeaderboard) {
    entry.collectionPoints = item.score;
  } else if (ally) {
    entry.collectionPoints = ally->collectionPoints;
  }
  // A position from the server counts from 1 and is used as it is. Without one, the row's index
  // gives the place, so index 0 becomes 1.
  Show(entry, item.position > 0 ? item.position : positionIndex + 1);

  if (emblem_) emblem_->SetPersonalAvatar(flag ? flag->avatar_id : "", clide);
  // A board of members can still list somebody who is no longer among them. This comes after Show,
  // which would restore the full alpha and the role.
  if (options.ofMembers && !ally) {
    ShowFaded(Lang::Tran("allaince-leaderboard-left-alliance", "Left Alliance"));
  }

  SetActiveIfExists(attacksIcon_, options.countsAttacks);
  // The second number is passed on only where the board uses it, as a streak or as a count of
  // attacks. Elsewhere score2 is ignored.
  ShowScores(item.score, IsByStreak(type_) || options.countsAttacks ? std::optional(item.score2)
                                                                    : std::nullopt);
  // With a last winner of 10, place 10 still has the valid colour and place 11 doesn't. Without a
  // last winner, each row counts as winning.
  const bool wins = !options.lastWinner || item.position <= *options.lastWinner;
  if (scoreAmountLabel_) {
    scoreAmountLabel_->SetColor(wins ? pointsEventValidScore_ : pointsEventInvalidScore_);
  }
  SetOnClickCallback(VisitTo(entry.name, clide));
}

void LeaderboardItem::Populate(const model::PTProgressItemTO& item, int32_t positionIndex) {
  // An empty profile stands in for a missing one, so the code below needs no null tests. Its empty
  // id also leaves the row without a visit.
  static const model::ProfileTO kNobody;
  const model::PlayerTO* player = item.player.get();
  const model::ProfileTO& profile = player && player->profile ? *player->profile : kNobody;
  Entry entry{.name = profile.name, .isOwn = IsUser(profile.clide)};
  const config::PersonalFlag* flag = profile.flag.get();
  if (entry.isOwn) {  // what the record of him says is as of his entry
    entry.name = User().Name();
    flag = User().Info().Flag();
  }
  if (const auto* config = User().Contests().PersonalTournament().TournamentConfig()) {
    const int32_t fights = config->fightsForScoring;
    // The record counts the fights that remain, while the text tells those done: with 10 in all
    // and 3 remaining it says 7/10. Without a tournament config the line stays empty.
    entry.about = Lang::Tran("pt-row-status",
                             {{"battlesLeft", std::to_string(fights - item.fightsRemaining)},
                              {"battlesTotal", std::to_string(fights)}},
                             "[battlesLeft]/[battlesTotal] Battles Complete");
  }
  Show(entry, positionIndex + 1);
  // The alliance's emblem is preferred here, and the personal avatar is used only if there is no
  // alliance with a flag.
  if (emblem_ && player && player->alliance && player->alliance->flag) {
    emblem_->Setup(*player->alliance);
  } else if (emblem_) {
    emblem_->SetPersonalAvatar(flag ? flag->avatar_id : "", profile.clide);
  }
  ShowScores(item.points);
  SetOnClickCallback(VisitTo(profile.name, profile.clide));
}

void LeaderboardItem::Populate(AllianceMember& member, int32_t positionIndex) {
  // Rows of members always show honour, whatever board the cell served before. ShowScores reads
  // this further down.
  type_ = LeaderboardType::PlayerHonour;
  const bool isOwn = IsUser(member.clide);
  const int64_t points = isOwn ? User().Collections().Points() : member.collectionPoints;
  // The name is left out here because ShowMember sets it, both now and after each change.
  Show({.isOwn = isOwn, .collectionPoints = points}, positionIndex + 1);
  ShowMember(member);
  // The subscription has to come after Show, which ends the previous one. It keeps name and role
  // up to date; the scores stay as they were when the row was filled.
  onMember_ = member.changed.Subscribe([this](const AllianceMember& each) { ShowMember(each); });
  if (emblem_) emblem_->Setup(member);
  ShowScores(member.honor);
  constexpr int32_t kDaysOfLoyalty = 7;
  PopulateUtil::Activate(loyaltyLabel_,
                         AddCommasToNumber(member.stats.GetStatSum("loyalty-earned", kDaysOfLoyalty,
                                                                   Online().Context().Now())));
  // The member is captured by reference and must live as long as the row can be tapped. The user's
  // own row gets no action.
  SetOnClickCallback(isOwn ? std::function<void()>() : [&member] { AskToVisitOrKick(member); });
}

// This is kept apart from Populate so that a change, such as a removal, can be shown without
// filling the whole row again.
void LeaderboardItem::ShowMember(const AllianceMember& member) {
  const std::string name = ShownName(member.name);
  PopulateUtil::Populate(
      nameLabel_, member.kicked
                      ? Lang::Tran("alliance-member-kicked", {{"name", name}}, "[name] (Removed)")
                      : name);
  ShowAbout(RoleName(member), RoleIcon(member));
}

void LeaderboardItem::PopulateForGifting(AllianceMember& member, int32_t positionIndex,
                                         bool canAcceptGift, std::function<void()> onChosen) {
  Populate(member, positionIndex);
  // The subscription is dropped because the next change of the member would write his role over
  // the reason given below.
  onMember_ = {};
  // This replaces the visit or removal that Populate has just set, so a tap here can only choose
  // the member.
  SetOnClickCallback(canAcceptGift ? std::move(onChosen) : nullptr);
  if (!canAcceptGift) {
    ShowFaded(Lang::Tran("gifting-unavailable-for-member", "Unavailable For Gifting"));
  }
}

// ---- Alliances ----

void LeaderboardItem::Populate(const Alliance& alliance, int32_t positionIndex,
                               std::optional<int32_t> score) {
  const Alliance* own = User().GetAlliance();
  // The user's alliance is recognised by its id, so it doesn't matter whether both are the same
  // object.
  Show({.name = alliance.Name(),
        .isOwn = own && own->Id() == alliance.Id(),
        .faction = alliance.info.GetFactionConfig(Data())},
       positionIndex + 1);
  // Show has just hidden this icon, so it can only be set afterwards.
  SetActiveIfExists(verifiedIcon_,
                    alliance.info.verification != model::VerificationType::NotVerified);
  if (emblem_) emblem_->Setup(alliance);
  const bool isOfWars = type_ == LeaderboardType::AllianceWarsWon;
  // A score given by the board wins. Without one, a board of wars shows the wars won and any other
  // the honour.
  const int32_t shown = score.value_or(isOfWars ? alliance.info.warsWon : alliance.info.honor);
  ShowScores(shown);
  if (isOfWars) ShowEliteWarsWon(alliance);
  // Only a reference is captured, so the alliance must outlive the row's callback.
  SetOnClickCallback([&alliance] { AllianceProfileDialog::Show(&alliance); });
}

void LeaderboardItem::ShowEliteWarsWon(const Alliance& alliance) {
  constexpr int32_t kEliteLeague = 8;
  // With the feature off, the second score simply stays hidden, as Show left it.
  if (!Online().Context().IsFeatureEnabled(ClientFeatureType::DualWarWonLeaderboard)) return;
  SetActiveIfExists(doubleLeaderboard_, true);
  PopulateUtil::Populate(doubleScoreLabelTwo_, alliance.info.eliteWarsWon);
  const config::LeagueLevelConfig* league = FindLeagueLevel(Data(), kEliteLeague);
  // If the league or its icon is missing, an empty id is passed instead of following a null
  // pointer.
  PopulateUtil::Activate(doubleScoreSpriteTwo_, league && league->icon() ? league->icon()->id : "");
}

// ---- What all of them show ----

void LeaderboardItem::Show(const Entry& entry, int32_t place) {
  // The cell may have shown a member before. Ending that subscription first keeps his later
  // changes out of the new row.
  onMember_ = {};
  shownPlace_ = place;
  if (place_) place_->SetPlace(place);
  PopulateUtil::Populate(nameLabel_, ShownName(entry.name));
  if (nameLabel_) nameLabel_->SetColor(entry.isOwn ? selfHighlight_ : defaultHighlight_);
  ShowAbout(entry.about, entry.aboutIcon);
  // From here on, parts that only some rows use are put back, so that a cell used again shows
  // nothing of its last row. A new optional part needs to be reset here too.
  SetActiveIfExists(verifiedIcon_, false);
  ShowCollectionRank(entry.collectionPoints);
  SetActiveIfExists(factionComponent_, entry.faction != nullptr);
  if (factionComponent_) factionComponent_->SetForFaction(ResolveFaction(entry.faction));

  SetActiveIfExists(doubleLeaderboard_, false);
  SetActiveIfExists(loyaltyLabel_, false);
  SetActiveIfExists(attacksIcon_, false);
  SetActiveIfExists(myObj_, entry.isOwn);
  SetActiveIfExists(othersObj_, !entry.isOwn);
  // Every other row gets the background: places 1, 3 and 5 have it, 2 and 4 don't.
  SetActiveIfExists(alternatingObj_, place % 2 == 1);
  SetSelected(false);
  // This undoes the fading that ShowFaded may have left on the cell.
  Object().Get<Widget>()->SetAlpha(1);
}

void LeaderboardItem::ShowAbout(std::string about, const config::MavelAsset* icon) {
  PopulateUtil::Activate(roleLabel_, std::move(about));
  PopulateUtil::Activate(roleIcon_, icon ? icon->id : "");
}

void LeaderboardItem::ShowFaded(std::string why) {
  // The reason takes the place of role and icon, so this must be called after they are set.
  ShowAbout(std::move(why), nullptr);
  Object().Get<Widget>()->SetAlpha(kFadedAlpha);
}

void LeaderboardItem::ShowScores(int32_t score, std::optional<int32_t> second) {
  // Beside a streak stands the honour with which it was held.
  const ResourceType resource =
      IsByStreak(type_) ? ResourceType::Honour : LeaderboardUtil::GetResourceType(type_);
  // NA stands for a board whose score is no resource. Its number then goes to the plain label.
  const bool isResource = resource != ResourceType::NA;
  SetActiveIfExists(scoreResource_, isResource);
  if (scoreResource_ && isResource) scoreResource_->Set(resource, score);
  // On a board of honour, 1500 appears with its resource and the label is left empty. On a board
  // by streak with 1500 and a second number of 12, the resource shows 1500 and the label 12.
  // Without a resource the label shows the second number if there is one, otherwise the score.
  const bool saysMore = !isResource || second;
  PopulateUtil::Activate(scoreLabel_, saysMore ? AddCommasToNumber(second.value_or(score)) : "");
}

void LeaderboardItem::CountUpFrom(int32_t score) {
  if (!scoreResource_) return;
  // The row must already show its final amount, which is the target. With 900 shown and a start of
  // 600, it jumps to 600 and then runs up to 900.
  const int32_t now = scoreResource_->Amount();
  scoreResource_->SetAmount(score);
  scoreResource_->SetAmount(now, Animated::kYes);
}

void LeaderboardItem::ShowCollectionRank(int64_t points) {
  // No rank is looked up for zero points or while collections are switched off, and the badge is
  // then hidden.
  const bool counts =
      points > 0 && Online().Context().IsFeatureEnabled(ClientFeatureType::Collections);
  const config::CollectionRank* rank = counts ? User().Collections().GetRank(points) : nullptr;
  const Portrait badge = PortraitOf(rank ? rank->icon() : nullptr);
  SetActiveIfExists(collectionsTierSprite_, !badge.spriteId.empty());
  LoadPortraitInto(collectionsTierSprite_, badge);
}

void LeaderboardItem::SetSelected(bool selected) {
  SetActiveIfExists(selectedObj_, selected);
}

// ---- Taps ----

void LeaderboardItem::SetOnClickCallback(std::function<void()> onClick) {
  onClick_ = std::move(onClick);
  // The marker and the button follow the callback, so a row never looks tappable without an
  // action.
  SetActiveIfExists(interactableMarker_, onClick_ != nullptr);
  if (button_) button_->SetClickable(onClick_ != nullptr);
}

// Whoever is told may fill the row anew.
void LeaderboardItem::ViewPlayer() {
  // The local copy keeps the function and its captures alive while it runs, even if it leads to
  // onClick_ being replaced.
  if (const auto onClick = onClick_) onClick();
}

void LeaderboardItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("button", button_);
  settings.Add("place", place_);
  settings.Add("emblem", emblem_);
  // Only the name is required. A row's look may leave out the other parts, so code that uses them
  // has to test the handle first or go through a helper that does.
  settings.Require("nameLabel", nameLabel_);
  settings.Add("roleLabel", roleLabel_);
  settings.Add("roleIcon", roleIcon_);
  settings.Add("verifiedIcon", verifiedIcon_);
  settings.Add("collectionsTierSprite", collectionsTierSprite_);
  settings.Add("factionComponent", factionComponent_);
  settings.Add("scoreResource", scoreResource_);
  settings.Add("scoreAmountLabel", scoreAmountLabel_);
  settings.Add("scoreLabel", scoreLabel_);
  settings.Add("attacksIcon", attacksIcon_);
  settings.Add("loyaltyLabel", loyaltyLabel_);
  settings.Add("doubleLeaderboard", doubleLeaderboard_);
  settings.Add("doubleScoreLabelTwo", doubleScoreLabelTwo_);
  settings.Add("doubleScoreSpriteTwo", doubleScoreSpriteTwo_);
  settings.Add("myObj", myObj_);
  settings.Add("othersObj", othersObj_);
  settings.Add("alternatingObj", alternatingObj_);
  settings.Add("selectedObj", selectedObj_);
  settings.Add("interactableMarker", interactableMarker_);
  settings.Add("selfHighlight", selfHighlight_);
  settings.Add("defaultHighlight", defaultHighlight_);
  settings.Add("pointsEventValidScore", pointsEventValidScore_);
  settings.Add("pointsEventInvalidScore", pointsEventInvalidScore_);
  settings.Action("ViewPlayer", this, &LeaderboardItem::ViewPlayer);
}

REGISTER_COMPONENT(LeaderboardItem);

// ---- What boards are about ----

ResourceType LeaderboardUtil::GetResourceType(LeaderboardType type) {
  // Boards that aren't listed give NA, and ShowScores then writes a bare number. It treats those
  // by streak as honour before it would ask here.
  switch (type) {
    case LeaderboardType::PlayerHonour:
    case LeaderboardType::AllianceRank:
      return ResourceType::Honour;
    case LeaderboardType::DailyPlatinum:
    case LeaderboardType::DailyPlatinumYesterday:
      return ResourceType::Platinum;
    case LeaderboardType::AllianceWarsWon:
      return ResourceType::ContestPoints;
    case LeaderboardType::PointsEventLeaderboard:
      return ResourceType::EventPoints;
    default:
      return ResourceType::NA;
  }
}

// GetTabLang relies on this for its default. A new board of alliances that isn't added here would
// get the tab of the players.
bool LeaderboardUtil::IsOfAlliances(LeaderboardType type) {
  switch (type) {
    case LeaderboardType::AllianceRank:
    case LeaderboardType::AllianceWarsWon:
    case LeaderboardType::AllianceTitanMastery:
    case LeaderboardType::CollectionPointsAllianceLeaderboard:
      return true;
    default:
      return false;
  }
}

std::string LeaderboardUtil::GetTabLang(LeaderboardType type) {
  switch (type) {
    case LeaderboardType::AllianceWarsWon:
      return "alliance_leagues";
    case LeaderboardType::DailyPlatinum:
      return "ranking-today";
    case LeaderboardType::DailyPlatinumYesterday:
      return "ranking-yesterday";
    case LeaderboardType::EliteLeaderboard:
      return "ranking-elite-honour";
    case LeaderboardType::EliteLeaderboardByStreak:
      return "ranking-elite-streak";
    case LeaderboardType::EliteLeaderboardAllTime:
      return "ranking-elite-honour-ever";
    case LeaderboardType::EliteLeaderboardByStreakAllTime:
      return "ranking-elite-streak-ever";
    default:
      // Boards without a tab text of their own are told apart only by whom they rank: AllianceRank
      // gets the alliances' key, PlayerHonour "players".
      return IsOfAlliances(type) ? "leaderboarddialog-alliancestabbutton" : "players";
  }
}

}  // namespace vorn
