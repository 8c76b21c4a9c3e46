/*
 * Adds to the shared HUD what only a fought battle needs: the opponent's name and emblem, the
 * honour at stake, the music and the banner of victory. A world's wish for a HUD arrives as an
 * event and either opens this one or changes its visibility. Setup runs after the base's, since it
 * needs the world, and starts a report that listeners keep filling while the battle lasts. Each
 * frame watches the castle for a victory, and the finished stage hides the HUD after the base has
 * begun the ending.
 */
#include "screens/battle/hud/battle_hud.h"

#include <fmt/format.h>

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "model/alliance/alliance.h"
#include "records/config/ui.h"
#include "screens/battle/hud/battle_report.h"
#include "screens/battle/hud/controls/exit_battle_button.h"
#include "screens/battle/hud/markers/deploy_overlay_ui.h"
#include "screens/battle/hud/scouting/building_info_tip.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tooltips/tooltip_anchor.h"
#include "ui/visibility/hide_on_dialog.h"
#include "view/grids/world_deployability_grid.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

void ShowBattleHudFor(WorldView& view, const config::SetHudAction& wish) {
  // A battle HUD that is already there is kept and only shown or hidden; the wish's word on
  // leaving isn't applied to it.
  if (auto* shown = dynamic_cast<BattleHud*>(view.hud.Get())) {
    return shown->SetVisible(!wish.hidden, /*animated=*/true);
  }
  if (view.hud) view.hud->Close();
  BattleHud* hud = BattleHud::Show();
  if (!hud) return;
  // Must be set before the HUD's first frame, when the exit button is set up from it.
  hud->canExit = wish.canExit;
  // Hidden at once first, so that the animated showing starts from a hidden HUD.
  hud->SetVisible(false, /*animated=*/false);
  if (!wish.hidden) hud->SetVisible(true, /*animated=*/true);
}

// Not one that they have made, nor a combiner.
bool IsOfSquad(const TileEntity& entity) {
  const WorldAttackerState* attacker = entity.World().AttackerState();
  return attacker && &entity.Owner() == entity.World().OffensiveOwner() &&
         attacker->HasSpentTroop(entity.TemplateAsTroop());
}

// True if other members of the squad live and every one of them is more than 6 tiles away, in
// whatever direction. Others at 7 and 9 tiles give true, at 6 and 9 false; a troop with no living
// companion gives false.
bool IsFarAhead(const TileEntity& troop) {
  constexpr float kFar = 6;  // [tiles]
  bool hasOthers = false;
  for (const TileEntity* other : troop.World().Entities().All()) {
    if (other == &troop || !IsOfSquad(*other) || !other->Status().Alive()) continue;
    if (Distance(other->CenterPosition(), troop.CenterPosition()) <= kFar) return false;
    hasOthers = true;
  }
  return hasOthers;
}

}  // namespace

void ConnectBattleHud(Session& session) {
  session.Listen(Service<WorldViewEvents>().battleHudWanted, ShowBattleHudFor);
  Service<TechniqueHud>().makeTargetFlag = [](const TileEntity& unit) -> TechniqueTargetFlag* {
    return DeployOverlayUI::CreateTargetFlag(unit.Template());
  };
}

BattleHud* BattleHud::Show() {
  return Open<BattleHud>(&config::UIConfig::battleHud);
}

void BattleHud::Declare(Settings& settings) {
  BaseBattleHud::Declare(settings);
  settings.Add("villageName", villageName_);
  settings.Add("allianceName", allianceName_);
  settings.Add("playerEmblem", playerEmblem_);
  settings.Add("honourBar", honourBar_);
  settings.Add("buildingInfoTip", buildingInfoTip_);
  settings.Add("winIndicator", winIndicator_);
  settings.Add("elementsToHideOnVictory", elementsToHideOnVictory_);
}

std::string BattleHud::GetExitText() const {
  return Lang::Tran("question-retreat", "Retreat?");
}

std::string BattleHud::GetExitButtonText() const {
  return Lang::Tran("button-retreat", "Retreat!");
}

void BattleHud::SetUpHud() {
  // The base stores the world, which everything below reads.
  BaseBattleHud::SetUpHud();
  Object().Add<HideOnDialog>();
  const WorldView* view = WorldView::Current();
  if (view && view->deployabilityGrid && World().Tunables().Display_DeployabilityGrid) {
    view->deployabilityGrid->Show();
  }
  Listen(Director().onCastleDestroyed,
         [this] { SceneObjectUtils::SetAllActive(false, elementsToHideOnVictory_); });
  SetUpQuestion();
  ShowOpponent();
  ShowHonour();
  BeginReport();
}

// In a raid it counts what has been destroyed, whoever leaves. A war brings no loot. Elsewhere who
// has honour may lose some.
void BattleHud::SetUpQuestion() {
  // Without a match below, the tooltip keeps the key it has from the template.
  auto* question = exitButton_ ? exitButton_->Object().Get<TooltipAnchor>() : nullptr;
  if (!question) return;
  const WorldSetup& setup = World().Setup();
  const auto honour = config::ResourceType::Honour;
  // A loss is stored as a negative amount. The three cases are tested in rising order of weight: a
  // later one overwrites the key, so war wins over raid and raid over honour.
  if (setup.rewards.losingResources.Get(honour) < 0 && User().resources.Get(honour) > 0) {
    question->tooltipKey = "honour-retreat";
  }
  if (setup.IsRaid()) question->tooltipKey = "raid-retreat";
  if (setup.GetBattleType() == config::BattleType::BTWar) question->tooltipKey = "war-retreat";
}

void BattleHud::BeginReport() {
  // The report is a service and not part of the HUD, so its fields are reset here; otherwise the
  // figures of an earlier battle would mix with these.
  BattleReport& report = Service<BattleReport>();
  report.battle = &World();
  report.ownedBefore.SetFrom(User().resources.List());
  report.damageTaken.clear();
  Listen(World().OffensiveOwner()->ownedEntityReceivedAttack, [&report](const AttackData& attack) {
    const TileEntity* attacker = attack.attacker;
    // A shot is charged to whoever fired it, so the report names the shooter's template and not
    // the projectile's. A projectile without a parent is left out.
    if (attacker && attacker->TemplateAsProjectile()) attacker = attacker->parentEntity;
    // Summed by template, not by entity: hits of 30 and 45 from two entities of the same template
    // make 75.
    if (attacker) report.damageTaken[&attacker->Template()] += attack.damage;
  });
  report.firstToFall = nullptr;
  report.fellAlone = false;
  Listen(World().OffensiveOwner()->ownedEntityKilled, [&report](const TileEntity& entity) {
    // Only the first loss counts. How far the others are must be measured now, at the moment of
    // death, because they move on.
    if (report.firstToFall || !IsOfSquad(entity)) return;
    report.firstToFall = entity.TemplateAsTroop();
    report.fellAlone = IsFarAhead(entity);
  });
}

void BattleHud::OnFrame() {
  BaseBattleHud::OnFrame();
  if (!winIndicator_ || !Director().UserOnAttack()) return;
  // Looked up in each frame until it is found, then kept.
  if (!castle_) castle_ = World().Entities().FindCastle();
  if (castle_ && !castle_->Status().Alive()) ShowVictory();
}

void BattleHud::OnDestroyed() {
  // ShowVictory may have moved the banner to the HUD's parent, where it would outlive the HUD
  // unless destroyed by hand.
  if (winIndicator_) winIndicator_->Destroy();
}

void BattleHud::ShowOpponent() {
  const WorldPlayerInfo& defender = *World().Setup().Defender();
  const auto* raid = dynamic_cast<const RaidWorldSetup*>(&World().Setup());
  // A raid is titled with its zone and shows no alliance, even if its defender has one.
  const std::string name = raid ? raid->ZoneNameTranslation() : AsQuoted(defender.name);
  PopulateUtil::Populate(villageName_,
                         name.empty() ? Lang::Tran("battle-unknown", "Unknown") : name);
  PopulateUtil::Activate(allianceName_,
                         defender.alliance && !raid ? defender.alliance->Name() : std::string());
  if (!playerEmblem_) return;
  // An emblem can be drawn only from a profile; raids and defenders without one get the fallback.
  if (raid || !defender.profile) {
    playerEmblem_->EnableFallback(true);
  } else {
    playerEmblem_->Setup(*defender.profile);
  }
}

void BattleHud::ShowHonour() {
  if (!honourBar_) return;
  const WorldSetup& setup = World().Setup();
  const int32_t won = setup.rewards.winningResources.Get(config::ResourceType::Honour);
  const int32_t lost = setup.rewards.losingResources.Get(config::ResourceType::Honour);
  // Shown only against a player, with the feature switched on (unset counts as off) and with
  // something to win or lose. Losses carry their sign, so winning 12 or losing 8 reads "12 / -8".
  honourBar_->Object().SetActive(dynamic_cast<const PVPWorldSetup*>(&setup) &&
                                 Resolve(Data().Features().tamsereHonourTransfer, false) &&
                                 (won != 0 || lost != 0));
  honourBar_->SetLabel(fmt::format("{} / {}", won, lost));
}

void BattleHud::HandleBattleStageChanged(BattleDirectorStage stage) {
  // The base goes first and may already open the result or start the closing dialogue; its
  // callback needs this HUD to exist, not to be visible, so the HUD is hidden below and not
  // destroyed.
  BaseBattleHud::HandleBattleStageChanged(stage);
  FollowStage(stage);
  if (stage != BattleDirectorStage::Finished) return;
  // Removed before the HUD is switched off, so that it has no more say in the HUD's visibility
  // during a closing dialogue.
  if (auto* hider = Object().Get<HideOnDialog>()) hider->Destroy();
  Object().SetActive(false);
}

void BattleHud::FollowStage(BattleDirectorStage stage) {
  if (buildingInfoTip_) {
    // Scouting ends when the battle starts, and a battle being restored doesn't offer it at all.
    buildingInfoTip_->SetAvailable(stage == BattleDirectorStage::NotStarted &&
                                   !Director().isRestoring);
  }
  const Music music = IsRaidCanvas(World().Setup()) ? Music::RaidBattle : Music::Battle;
  // The first frame passes the current stage through here too: a battle not yet started only has
  // its track put in the cache, while one already running switches to it at once.
  if (stage == BattleDirectorStage::Started) {
    Service<Sound>().SwitchMusic(music);
  } else {
    Service<Sound>().AddMusicToCache(music);
  }
}

// The banner moves out from under the HUD, which hides.
void BattleHud::ShowVictory() {
  // Has to happen before the HUD is switched off, since an inactive parent would hide the banner
  // with it. OnFrame, the only caller, has checked that there is a banner.
  winIndicator_->SetParent(Object().Parent(), Keep::kLocalPose);
  winIndicator_->SetActive(true);
  Object().SetActive(false);
}

REGISTER_COMPONENT(BattleHud);

}  // namespace vorn
