/*
 * Fills the card of one player. Show loads the dialog from its template and hands the profile to
 * Populate, which sets the title, avatar, collection rank, facts and faction look in one pass.
 * ListProfileFacts turns the profile into name and value pairs, and the grid gives each pair to a
 * PlayerProfileItem. Whether the profile is the session user's decides which facts appear, where
 * the collection points come from and whether a click on the avatar leads on to AvatarDialog.
 */
#include "screens/player/profile/player_profile_dialog.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "foundation/time/time_span_text.h"
#include "model/alliance/alliance.h"
#include "model/army/troops/player_troops.h"
#include "model/collections/player_collections.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_name.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_records.h"
#include "records/config/meta.h"
#include "records/config/requirement.h"
#include "records/config/ui.h"
#include "screens/player/avatars/avatar_dialog.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

// Builds the list from the profile and the given time alone, without touching the dialog. The
// order of the calls to add is the order of the lines on the card.
std::vector<ProfileFact> ListProfileFacts(const PlayerProfile& profile, int64_t nowMs) {
  std::vector<ProfileFact> facts;
  const auto add = [&facts](std::string_view key, std::string_view fallback, std::string value) {
    facts.push_back({Lang::Tran(key, fallback), std::move(value)});
  };
  const auto addTimeSince = [&](std::string_view key, std::string_view fallback, int64_t sinceMs) {
    if (sinceMs == 0 || sinceMs >= nowMs) return;  // unknown, or told by another clock
    add(key, fallback,
        CreateFriendlyTimeSpanString(std::chrono::milliseconds(nowMs - sinceMs), ""));
  };
  // Null for anybody else, so it serves both as the test for the user's own card and as the way to
  // the records and stats that only that card shows.
  const UserProfile* own = profile.IsSessionUser() ? profile.User() : nullptr;

  if (const Alliance* alliance = profile.GetAlliance())
    add("alliance", "Alliance", alliance->Name());
  add("player-level", "Player Level", AddCommasToNumber(profile.Info().Level()));
  if (own) {
    addTimeSince("player-for-time", "Played For", profile.registrationTime);
  } else {
    addTimeSince("player-last-login", "Last Played", profile.lastLoginTime);
  }
  // Of others the server needn't tell everything.
  const auto addIfKnown = [&](std::string_view key, std::string_view fallback, int64_t number) {
    // A zero is a true value on the user's own card but may mean "not told" on another's. With 0
    // XP the own card shows a line with 0, and another player's has no such line.
    if (own || number > 0) add(key, fallback, AddCommasToNumber(number));
  };
  addIfKnown("player-current-xp", "Current XP",
             profile.resources.Get(config::ResourceType::PlayerXp));
  if (own) {
    add("current-battle-streak", "Current Win Streak",
        AddCommasToNumber(own->Records().battleStreak));
  }
  addIfKnown("troops-unlocked", "Troops Unlocked",
             std::ssize(profile.Troops().GetTroopsUnlockedAcrossAllFactions()));
  if (!own) return facts;
  for (const config::PlayerStat& stat : profile.Context().Data().playerStats) {
    if (!stat.visibleToPlayer) continue;
    // The key is put together from the stat's id, so a visible stat with the id "wins" is looked
    // up as "player-stat-wins".
    add("player-stat-" + stat.id, {}, AddCommasToNumber(own->Stats().GetStat(stat.id)));
  }
  return facts;
}

// One of them.
class PlayerProfileItem : public Component {
 public:
  void Populate(const ProfileFact& fact) {
    nameLabel_->SetText(fact.name);
    dataLabel_->SetText(fact.value);
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("nameLabel", nameLabel_);
    settings.Require("dataLabel", dataLabel_);
  }

 private:
  Handle<Label> nameLabel_, dataLabel_;
};
REGISTER_COMPONENT(PlayerProfileItem);

PlayerProfileDialog* PlayerProfileDialog::Show(const PlayerProfile& profile) {
  if (!Online().Context().IsFeatureEnabled(ClientFeatureType::PlayerProfileScreen)) return nullptr;
  auto* dialog =
      RootUI::LoadShowDialog<PlayerProfileDialog>(&config::UIConfig::playerProfileDialog);
  if (dialog) dialog->Populate(profile);
  return dialog;
}

void PlayerProfileDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("facts", facts_);
  settings.Require("avatar", avatar_);
  settings.Require("edit", edit_);
  settings.Add("collectionsTierSprite", collectionsTierSprite_);
  settings.Action("AvatarClicked", this, &PlayerProfileDialog::AvatarClicked);
}

void PlayerProfileDialog::Populate(const PlayerProfile& profile) {
  isOwn_ = profile.IsSessionUser();
  if (DialogSymbol* frame = Frame()) frame->SetTitle(ShownName(profile.Name()));
  avatar_->Setup(profile);
  edit_->SetActive(isOwn_ && AvatarDialog::IsAvailable());
  // The user's own points are read from the collections model, those of others from the field in
  // their profile.
  ShowCollectionRank(isOwn_ ? User().Collections().Points() : profile.collectionPoints);
  facts_->Populate(ListProfileFacts(profile, Online().NowMs()), &PlayerProfileItem::Populate);
  // Without a faction the card keeps the look of its template.
  if (const config::FactionConfig* faction = profile.Faction().Faction()) {
    SetUpFactionVisuals(Object(), faction);
  }
}

void PlayerProfileDialog::ShowCollectionRank(int64_t points) {
  // No points, or the feature switched off, leaves the sprite as the template has it.
  if (points <= 0 || !Online().Context().IsFeatureEnabled(ClientFeatureType::Collections)) return;
  // The session user's collections only serve to look the rank up. The points passed in decide it,
  // so this works for other players too.
  const config::CollectionRank* rank = User().Collections().GetRank(points);
  LoadPortraitInto(collectionsTierSprite_, PortraitOf(rank ? rank->icon() : nullptr));
}

void PlayerProfileDialog::AvatarClicked() {
  // The action belongs to the avatar, which is there on every card. Testing the edit mark repeats
  // the condition set in Populate: the user's own card, with AvatarDialog available.
  if (!edit_->IsActive()) return;
  Close();
  AvatarDialog::Show();
}

REGISTER_COMPONENT(PlayerProfileDialog);

}  // namespace vorn
