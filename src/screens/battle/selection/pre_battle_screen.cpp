#include "screens/battle/selection/pre_battle_screen.h"

#include <algorithm>

#include "config/entities/factions.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/input/input.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tweeners.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_member.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/perks_collection.h"
#include "model/profile/player_name.h"
#include "model/profile/player_profile.h"
#include "model/progress/user_campaign.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/battle/results/battle_result_rewards.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/curtain/transition.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/qv_ui_grid.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

constexpr float kClipLengthsPerSecondWhenSkipped = 5;
constexpr float kFadeSeconds = 1;

struct OpenScreen {
  Handle<PreBattleScreen> screen;
};

// Null unless the battle belongs to one.
const config::CampaignGroup* FindCampaign(const WorldSetup& setup) {
  const auto* campaign = dynamic_cast<const CampaignWorldSetup*>(&setup);
  const PlayerCampaignNode* node = campaign ? campaign->PlayerNode() : nullptr;
  return node ? &node->Group().Template() : nullptr;
}

// Of a campaign or a raid, as it was shown where the player chose it.
Portrait PortraitOfIsland(const WorldSetup& setup) {
  const auto* raid = dynamic_cast<const RaidWorldSetup*>(&setup);
  if (!raid) return PortraitOf(FindCampaign(setup));
  const auto* base = raid->liveOpsRaidData
                         ? Data().GetAllianceRaidBaseConfigById(raid->liveOpsRaidData->templateId)
                         : nullptr;
  return base ? PortraitOf(Resolve(base->uiImageByFaction, GetSquadFaction(User()))) : Portrait();
}

bool IsCurtainDown() {
  return Transition::State() == TransitionState::FadingIn ||
         Transition::State() == TransitionState::FadedIn;
}

// " Defender +15% HP"; nothing without such a perk.
std::string DescribeBonus(const WorldPlayerInfo& defender) {
  const float bonus = defender.perks ? defender.perks->GetAddedValue(
                                           config::PerkModifierType::DefensiveHpMultiplier, 0.0f)
                                     : 0;
  if (bonus == 0) return {};
  return " " + Lang::Tran("defender-bonus-amount", {{"bonusPercent", Percent(bonus, "###")}},
                          "Defender +[bonusPercent]% HP");
}

}  // namespace

PreBattleScreen* PreBattleScreen::Find() {
  PreBattleScreen* screen = Service<OpenScreen>().screen;
  return screen && !screen->IsClosed() ? screen : nullptr;
}

PreBattleScreen* PreBattleScreen::Show(TileWorld* world) {
  PreBattleScreen* screen = Find();
  if (screen && world) {
    screen->IntroduceFound();
  } else if (!screen) {
    screen = RootUI::LoadShowDialog<PreBattleScreen>(&config::UIConfig::preBattle);
    Service<OpenScreen>().screen = screen;
  }
  if (screen) screen->Set(world);
  return screen;
}

void PreBattleScreen::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("nameLabel", name_);
  settings.Add("alliance", alliance_);
  settings.Add("role", role_);
  settings.Add("attackerName", attackerName_);
  settings.Add("rewardAreas", rewardAreas_);
  settings.Add("eventRewardArea", eventRewardArea_);
  settings.Add("tournamentNote", tournamentNote_);
  settings.Add("avatar", avatar_);
  settings.Add("noAvatar", noAvatar_);
  settings.Add("island", island_);
  settings.Add("target", target_);
  settings.Add("defenderLand", defenderLand_);
  settings.Add("troopPanel", troopPanel_);
  settings.Add("squadTitle", squadTitle_);
  settings.Add("troopGrid", troopGrid_);
  settings.Add("troopExperience", troopExperience_);
  settings.Add("whenKnown", whenKnown_);
  settings.Add("whenUnknown", whenUnknown_);
  settings.Add("progressText", progressText_);
  settings.Add("progressBar", progressBar_);
  settings.Add("foundClip", foundClip_);
  settings.Add("minimumDisplayTime", minimumDisplayTime_);
}

// ---- Its course ----

void PreBattleScreen::OnCreated() {
  animation_ = Object().Get<ClipPlayer>();
}

// The rest is there already.
void PreBattleScreen::IntroduceFound() {
  if (!animation_) return;
  for (ClipState& clip : animation_->States()) clip.speed = 1;
  animation_->Play(foundClip_);
}

void PreBattleScreen::TransitionDialogIn() {
  Object().SetActive(true);
  Service<Sound>().PostEvent("vs_whoosh_in");
}

void PreBattleScreen::OnFrame() {
  BaseDialog::OnFrame();
  ShowProgress();
  if (leaving_ && !IsCurtainDown()) StartFading();
  if (Service<Input>().PointerDown()) skipped_ = true;
  if (animation_ && animation_->IsPlaying()) {
    if (!skipped_) return;
    for (ClipState& clip : animation_->States()) {
      clip.speed = kClipLengthsPerSecondWhenSkipped * clip.Length();
    }
  }
  finished_ = true;
}

void PreBattleScreen::Close() {
  const Session* session = Session::Find();
  const auto* scenes = session ? session->Get<SceneTransitions>() : nullptr;
  const TileWorld* next = scenes ? scenes->Destination() : nullptr;
  const BattleDirector* battle = next ? next->BattleDirector() : nullptr;
  if (!battle || battle->Stage() != BattleDirectorStage::NotStarted) BaseDialog::Close();
}

void PreBattleScreen::ShowProgress() {
  PopulateUtil::Activate(progressText_, Transition::Text());
  const float progress = Transition::Progress();
  SceneObjectUtils::SetActiveIfExists(progressBar_, progress >= 0);
  if (progressBar_) progressBar_->SetValue(progress);
}

float PreBattleScreen::SecondsShown() const {
  return static_cast<float>(SceneClock().UnscaledTime() - shownAt_);
}

void PreBattleScreen::FadeOut() {
  Service<OpenScreen>().screen = nullptr;
  leaving_ = true;
}

void PreBattleScreen::StartFading() {
  leaving_ = false;
  Service<Sound>().PostEvent("vs_whoosh_out");
  TweenAlpha::Begin(Object(), kFadeSeconds, 0).whenFinished = [this] { Object().Destroy(); };
}

// ---- What it shows ----

void PreBattleScreen::Set(TileWorld* world) {
  SceneObjectUtils::SetAllActive(world != nullptr, whenKnown_);
  SceneObjectUtils::SetAllActive(world == nullptr, whenUnknown_);
  if (!world) return;
  shownAt_ = SceneClock().UnscaledTime();
  skipped_ = finished_ = false;

  const WorldSetup& setup = world->Setup();
  ShowDefender(setup);
  ShowAvatar(setup);
  ShowAttacker(setup);
  const auto* attack = dynamic_cast<const PVPWorldSetup*>(&setup);
  if (!attack || !attack->advancePvpBattleStage) {
    SceneObjectUtils::SetActiveIfExists(tournamentNote_, false);
  }
  const bool hasRewards = !attack || !attack->isWar;
  for (BattleResultRewards* area : rewardAreas_) {
    area->Object().SetActive(hasRewards);
    if (hasRewards) area->SetUpToWin(setup);
  }
  SceneObjectUtils::SetActiveIfExists(eventRewardArea_, hasRewards);
  if (hasRewards && eventRewardArea_) eventRewardArea_->SetupEventsRewards(*world);
}

void PreBattleScreen::ShowDefender(const WorldSetup& setup) {
  const WorldPlayerInfo& defender = *setup.Defender();
  if (defenderLand_) SetUpFactionVisuals(*defenderLand_, defender.faction);
  if (const auto* raid = dynamic_cast<const RaidWorldSetup*>(&setup)) {
    name_->SetText(raid->ZoneNameTranslation());
    PopulateUtil::Activate(alliance_, "");
    PopulateUtil::Activate(role_, "");
    return;
  }
  const bool isCampaign = setup.GetBattleType() == config::BattleType::BTCampaign;
  name_->SetText(ShownName(defender.name));
  PopulateUtil::Activate(
      alliance_, defender.alliance ? defender.alliance->Name() : GetTitle(FindCampaign(setup)));
  PopulateUtil::Activate(role_, isCampaign ? std::string() : DescribeRole(defender));
}

std::string PreBattleScreen::DescribeRole(const WorldPlayerInfo& defender) const {
  const AllianceMember* member =
      defender.profile ? defender.profile->AllianceMembership() : nullptr;
  const std::string faction =
      defender.faction ? Lang::Tran(defender.faction->name, defender.faction->name) : "";
  if (!member) return faction + DescribeBonus(defender);
  const std::string role = GetLocalisedRoleSingular(Data(), member->Role(), /*female=*/false);
  return Lang::Tran("pre-battle-role-header", {{"faction", faction}, {"role", role}},
                    "Intercepting [faction] [role]") +
         DescribeBonus(defender);
}

// A raid base is nobody's, although its setup names somebody as its defender.
void PreBattleScreen::ShowAvatar(const WorldSetup& setup) {
  const PlayerProfile* defender = setup.IsRaid() ? nullptr : setup.Defender()->profile;
  const bool hasFlag = defender && setup.Defender()->flag;
  SceneObjectUtils::SetActiveIfExists(avatar_, hasFlag);
  SceneObjectUtils::SetActiveIfExists(noAvatar_, !hasFlag);
  if (hasFlag && avatar_) avatar_->Setup(*defender);

  const Portrait island = PortraitOfIsland(setup);
  SceneObjectUtils::SetActiveIfExists(island_, static_cast<bool>(island));
  SceneObjectUtils::SetActiveIfExists(target_, !island);
  LoadPortraitInto(island_, island);
}

void PreBattleScreen::ShowAttacker(const WorldSetup& setup) {
  const WorldPlayerInfo& attacker = *setup.Attacker();
  const bool isNamelessUser = attacker.name.empty() && attacker.clide == User().clide;
  PopulateUtil::Activate(attackerName_, isNamelessUser ? Lang::Tran("myname-placeholder", "You")
                                                       : ShownName(attacker.name));
  const std::vector<const config::TroopTemplate*> troops = setup.GetTroops();
  SceneObjectUtils::SetActiveIfExists(troopPanel_, !troops.empty());
  if (troops.empty()) return;
  if (troopPanel_) SetUpFactionVisuals(*troopPanel_, setup.GetShuttleFaction());
  if (HasForcedTroops(setup.GetLevel())) PopulateUtil::Tran(squadTitle_, "versus-squad-lent");
  const bool canLearn = std::ranges::any_of(
      troops, [](const auto* troop) { return !IsTroopAtMaxLevelCap(Data(), *troop); });
  const int32_t experience = canLearn ? CalculatePossibleXPPerTroop(setup) : 0;
  PopulateUtil::Activate(troopExperience_,
                         experience == 0 ? std::string()
                                         : Lang::Tran("versus-troop-experience",
                                                      {{"xp", AddCommasToNumber(experience)}}));
  if (!troopGrid_) return;
  Table* rows = troopGrid_->Object().Get<Table>();
  if (rows && troops.size() == 4) rows->SetColumns(2);  // nobody stands alone
  troopGrid_->Populate(troops, [](PortraitPanelSymbol& cell, const config::TroopTemplate* troop) {
    cell.SetTemplate(*troop);
  });
}

REGISTER_COMPONENT(PreBattleScreen);

}  // namespace vorn
