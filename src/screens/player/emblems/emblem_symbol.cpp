/*
 * Shows a player's avatar, an alliance's emblem or a troop's portrait in one picture. The Setup
 * overloads reduce their source to a portrait, a tint and a faction, and meet in Show. With an
 * automatic mode the symbol follows a source by itself: UpdateAutoMode subscribes to the events
 * that may change the picture, then sets it up. Their handlers just set dirtyAuto_, and OnFrame
 * starts over from there, so several events between two frames cost one update.
 */
#include "screens/player/emblems/emblem_symbol.h"

#include <functional>
#include <string>
#include <utility>

#include "config/entities/troops.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "config/operations/cms_converter.h"
#include "config/operations/flags.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_member.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_player_info.h"
#include "ui/symbols/faction_specific_component.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {

// ---- Players ----

void EmblemSymbol::Setup(const PlayerProfile& profile) {
  Setup(profile.Info().Flag(), profile.clide);
}

void EmblemSymbol::Setup(const model::PlayerTO& player) {
  // A player without a profile leaves the symbol as it was.
  if (player.profile) Setup(player.profile->flag.get(), player.profile->clide);
}

void EmblemSymbol::Setup(const AllianceMember& member) {
  // A member without a flag still gets an avatar, by his clide. The overload that takes a flag
  // does nothing on null.
  SetPersonalAvatar(member.flag ? member.flag->avatar_id : "", member.clide);
}

void EmblemSymbol::Setup(const config::PersonalFlag* flag, std::string_view fallbackClide) {
  if (flag) SetPersonalAvatar(flag->avatar_id, fallbackClide);
}

void EmblemSymbol::SetPersonalAvatar(std::string_view avatarId, std::string_view fallbackClide) {
  if (!Resolve(Data().Features().avatarsEnabled, false)) return;
  // An id without an avatar, the empty one of a member without a flag among them, gives way to one
  // picked by the clide.
  const std::string id =
      HasAvatar(avatarId) ? std::string(avatarId) : RandomAvatarId(Data(), fallbackClide);
  // The id may be that of a troop's or a combiner's identity and have no avatar record. The face
  // is then shown with a null faction.
  const config::AvatarTemplate* avatar = Data().GetAvatarById(id);
  if (!id.empty()) Show(PortraitOfAvatar(id), kWhite, avatar ? avatar->faction() : nullptr);
}

void EmblemSymbol::SetRandomFlag() {
  // There is no player to go by here, so the seed comes from the symbol's own object.
  SetPersonalAvatar(RandomPersonalFlag(Data(), Seed()).avatar_id);
}

void EmblemSymbol::Setup(const config::TroopTemplate& troop) {
  Show(PortraitOf(&troop), kWhite, GetTroopFaction(&troop));
}

// ---- Alliances ----

void EmblemSymbol::Setup(const Alliance& alliance) {
  Setup(alliance.info.flag.get(), alliance.info.GetFactionConfig(Data()));
}

void EmblemSymbol::Setup(const model::AllianceTO& alliance) {
  Setup(alliance.flag.get(), Data().GetFactionConfigById(alliance.faction));
}

void EmblemSymbol::Setup(const config::AllianceFlag* flag, const config::FactionConfig* whose) {
  if (!flag) return;
  const config::EmblemLayer* emblem = Data().GetEmblemById(flag->emblem_id);
  const config::FlagColour* colour = Data().GetFlagColourById(flag->foreground_id);
  // A missing emblem or colour record doesn't stop the update: the portrait is then made from null
  // and the colour from an empty text.
  Show(PortraitOf(emblem ? emblem->image() : nullptr),
       CmsConverter::ParseColor(colour ? colour->colour : ""), whose);
}

void EmblemSymbol::Setup(const config::MavelAsset* emblem, const config::FlagColour* colour) {
  // Unlike the overload above, this one takes black where there is no colour, and passes no
  // faction.
  Show(PortraitOf(emblem), colour ? CmsConverter::ParseColor(colour->colour) : kBlack);
}

// ---- The picture ----

void EmblemSymbol::SetDisabled() {
  // Goes through Show like any picture, so the fallback is switched off as well.
  Show({}, kWhite);
}

void EmblemSymbol::EnableFallback(bool enable) {
  // Picture and fallback take turns: one is switched on as the other goes off. A symbol may do
  // without the fallback object.
  picture_->Object().SetActive(!enable);
  SceneObjectUtils::SetActiveIfExists(noAvatarFallback_, enable);
}

void EmblemSymbol::Show(const Portrait& portrait, Color tint, const config::FactionConfig* whose) {
  // A new picture ends the fallback here, so no Setup has to see to it.
  EnableFallback(false);
  if (backdrop_) backdrop_->SetForFaction(ResolveFaction(whose));
  picture_->SetColor(tint);
  for (const auto& widget : tinted_) widget->SetColor(tint);
  LoadPortraitInto(picture_, portrait);
}

int32_t EmblemSymbol::Seed() {
  // Worked out once and kept, so the seed stays the same if the object's path changes later. The
  // remainder lies between 0 and 999,999 and fits the type: a hash of 12,345,678 gives 345,678.
  if (!seed_) seed_ = static_cast<int32_t>(std::hash<std::string>()(Object().Path()) % 1'000'000);
  return *seed_;
}

// ---- Following a source ----

void EmblemSymbol::OnFirstFrame() {
  // Under kDisable nothing is followed from here, so what a caller has set up stays.
  if (autoMode_ != AutoMode::kDisable) UpdateAutoMode();
}

void EmblemSymbol::OnFrame() {
  // The flag is cleared before the update, so an event raised during it leads to another update in
  // the next frame and isn't lost.
  if (std::exchange(dirtyAuto_, false)) UpdateAutoMode();
}

template <class... Args>
void EmblemSymbol::RefreshOn(Event<Args...>& event) {
  // The handler only sets the flag. UpdateAutoMode clears onSource_, and with it the subscription
  // whose handler would still be running.
  onSource_.push_back(event.Subscribe([this](Args...) { dirtyAuto_ = true; }));
}

// It subscribes anew each time: the alliance, the rival or the defender may be another by now.
void EmblemSymbol::UpdateAutoMode() {
  onSource_.clear();
  if (!Session::Find()) return;
  // Comes before the check for a profile: while there is none, this event is what brings the
  // symbol back here.
  RefreshOn(Online().Context().events.userFilled);
  if (!Session::HasProfile()) return;

  switch (autoMode_) {
    case AutoMode::kDisable:
      break;
    case AutoMode::kMyPersonalFlag:
      return FollowPlayer(User());
    case AutoMode::kMyAllianceFlag:
      return FollowAllianceOf(User());
    case AutoMode::kRivalAlliance:
      RefreshOn(User().allianceMembershipChanged);
      return FollowAlliance(User().Contests().War().GetRivalAlliance());
    case AutoMode::kCanvasPersonalFlag:
    case AutoMode::kCanvasAllianceFlag:
      return FollowDefender();
  }
}

void EmblemSymbol::FollowDefender() {
  // Subscribed before the early return, so that a symbol without a world or a defender looks again
  // once the world is populated.
  RefreshOn(Service<WorldViewEvents>().populated);
  const TileWorld* world = WorldView::Current() ? WorldView::Current()->World() : nullptr;
  if (!world || !world->DefensiveOwner()) return;
  const WorldPlayerInfo& defender = world->DefensiveOwner()->PlayerInfo();

  if (autoMode_ == AutoMode::kCanvasPersonalFlag) {
    if (defender.profile) return FollowPlayer(*defender.profile);
    // Without a profile there is no avatar to show: the fallback object stands in, or a random
    // avatar where the symbol has none.
    return noAvatarFallback_ ? EnableFallback(true) : SetRandomFlag();
  }
  // The profile is used for the session's user, or if it is in an alliance. Otherwise the alliance
  // in the world's own player info decides, and without one the picture is emptied.
  if (defender.profile && (defender.profile->IsSessionUser() || defender.profile->InAlliance())) {
    return FollowAllianceOf(*defender.profile);
  }
  defender.alliance ? Setup(*defender.alliance) : SetDisabled();
}

void EmblemSymbol::FollowPlayer(const PlayerProfile& profile) {
  RefreshOn(profile.Info().flagUpdated);
  Setup(profile);
}

void EmblemSymbol::FollowAllianceOf(PlayerProfile& profile) {
  RefreshOn(profile.allianceMembershipChanged);
  FollowAlliance(profile.GetAlliance());
}

void EmblemSymbol::FollowAlliance(Alliance* alliance) {
  // The callers have already subscribed to the change of membership, so joining an alliance later
  // still updates the symbol.
  if (!alliance) return SetDisabled();
  RefreshOn(alliance->info.flagUpdated);
  Setup(*alliance);
}

void EmblemSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("picture", picture_);
  settings.Add("tinted", tinted_);
  settings.Add("backdrop", backdrop_);
  settings.Add("noAvatarFallback", noAvatarFallback_);
  settings.Add("autoMode", autoMode_);
}

REGISTER_COMPONENT(EmblemSymbol);

}  // namespace vorn
