#include "screens/home/visit_hud.h"

#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_name.h"
#include "net/commands/players/lookup_commands.h"
#include "records/config/ui.h"
#include "screens/battle/hud/scouting/building_info_tip.h"
#include "screens/player/profile/player_profile_dialog.h"
#include "screens/together/chat/side_bar.h"
#include "screens/together/raids/start_raid.h"
#include "screens/together/wars/next_war_node.h"
#include "session/session.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/offline_utils.h"
#include "ui/labels/populate_util.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

FrameRoutine GetAndVisitRoutine(std::string clide, std::function<void()> exitOverride,
                                bool canHaveUpgradingState) {
  if (SideBar* chat = SideBar::Find()) chat->Close();
  const VornServiceResult result = GetPlayerCommand::Request(Online(), clide);
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await result.Wait();
  const VornServiceResp* reply = result.Response();
  const bool isKnown = reply && reply->visitPlayer && reply->visitPlayer->player;
  if (reply && !isKnown) co_return;  // the curtain lifts on where he was
  auto setup = GetPlayerCommand::MakeWorldSetup(Online(), result, canHaveUpgradingState);
  if (setup) setup->exitOverride = std::move(exitOverride);
  GoScouting(std::move(setup), result, std::move(curtain));
}

// Null where the visitor may not look at it.
const PlayerProfile* HostWithCard() {
  const TileWorld* world = PrimaryWorld();
  const bool mayLook = world && world->Setup().showVisitedPlayerProfileDialog;
  return mayLook ? world->DefensiveOwner()->PlayerInfo().profile : nullptr;
}

// Null for a visit of another kind, and once the raid is over.
const liveconfig::AllianceRaidBase* FindRaidBase(const TileWorld* world) {
  const auto* raid = world ? dynamic_cast<const VisitRaidWorldSetup*>(&world->Setup()) : nullptr;
  const auto* running = Online().Context().PointsEvents().GetCurrentRunningPointsEvent();
  return raid && running && running->id == raid->eventId ? raid->liveOpsRaidData.get() : nullptr;
}

bool IsAtNextWarNode(const TileWorld* world) {
  const auto* visit = world ? dynamic_cast<const VisitWorldSetup*>(&world->Setup()) : nullptr;
  return visit && visit->IsWarVisit() &&
         User().Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
}

}  // namespace

void GoScouting(std::unique_ptr<WorldSetup> setup, const VornServiceResult& result,
                Transition::Lock curtain) {
  if (setup) {
    Scenes().GoToWorldSetup(std::move(setup), {}, std::move(curtain));
  } else if (result.Offline()) {
    OfflineUtils::ShowOfflineDialog();
  } else {
    BasicDialog::Explain(Lang::Tran("visitwarnode-fail-title", "Failed to scout"),
                         Lang::Tran("visitwarnode-fail-headline", "Failed to scout"),
                         Lang::Tran("visitwarnode-fail-body", "Unable to scout base"));
  }
}

RoutineHandle StartVisitRoutine(std::string clide, std::function<void()> exitOverride,
                                bool canHaveUpgradingState) {
  return Online().routines.Start(
      GetAndVisitRoutine(std::move(clide), std::move(exitOverride), canHaveUpgradingState));
}

VisitHud* VisitHud::Show() {
  return Open<VisitHud>(&config::UIConfig::visitHud);
}

void VisitHud::Declare(Settings& settings) {
  BaseHudUi::Declare(settings);
  settings.Add("caption", caption_);
  settings.Require("label", label_);
  settings.Require("allianceName", allianceName_);
  settings.Require("buildingInfo", buildingInfo_);
  settings.Require("profile", profile_);
  settings.Add("battleButton", battleButton_);
  settings.Action("ExitClicked", this, &VisitHud::ExitClicked);
  settings.Action("ProfileClicked", this, &VisitHud::ProfileClicked);
  settings.Action("BattleNow", this, &VisitHud::BattleNow);
}

void VisitHud::OnFirstFrame() {
  const TileWorld* world = PrimaryWorld();
  if (!world) return;
  buildingInfo_->SetAvailable(true);
  const WorldSetup& setup = world->Setup();
  const auto* raid = dynamic_cast<const VisitRaidWorldSetup*>(&setup);
  const WorldPlayerInfo& host = world->DefensiveOwner()->PlayerInfo();
  if (caption_ && raid) caption_->SetKey("visit-scouting");
  label_->SetText(raid ? raid->ZoneNameTranslation() : ShownName(host.name));
  PopulateUtil::Activate(allianceName_,
                         host.alliance && !raid ? host.alliance->Name() : std::string());
  profile_->SetActive(HostWithCard() != nullptr);
  Service<Sound>().SwitchMusic(IsRaidCanvas(setup) ? Music::RaidVisit : Music::Visit);
  ShowBattleButton();
}

void VisitHud::OnFrame() {
  ShowBattleButton();
  const SideBar* chat = SideBar::Find();
  if (chat && chat->Opened()) return;
  AwaitEscape(*this, [this] {
    if (!Online().ports.travellingOrTransitioning()) ExitClicked();
  });
}

void VisitHud::ShowBattleButton() {
  if (!Session::HasProfile()) return;
  const TileWorld* world = PrimaryWorld();
  const liveconfig::AllianceRaidBase* base = FindRaidBase(world);
  const bool canRaid = base && CanRaidNow(*base) &&
                       !world->IsFeatureEnabled(ClientFeatureType::TurnoffRaidScoutButton);
  SceneObjectUtils::SetActiveIfExists(battleButton_, canRaid || IsAtNextWarNode(world));
}

void VisitHud::BattleNow() {
  const TileWorld* world = PrimaryWorld();
  if (attack_.IsRunning()) return;
  if (IsAtNextWarNode(world)) {
    attack_ = AttackNextWarNode();
  } else if (const liveconfig::AllianceRaidBase* base = FindRaidBase(world)) {
    const std::string& eventId = dynamic_cast<const VisitRaidWorldSetup&>(world->Setup()).eventId;
    attack_ = StartRaid(eventId, *base, this);
  }
}

void VisitHud::ProfileClicked() {
  if (const PlayerProfile* host = HostWithCard()) PlayerProfileDialog::Show(*host);
}

void VisitHud::ExitClicked() {
  if (TileWorld* world = PrimaryWorld()) world->WorldSession().OnEndOfSession();
}

REGISTER_COMPONENT(VisitHud);

}  // namespace vorn
