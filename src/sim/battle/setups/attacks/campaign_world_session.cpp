/*
 * Stages a campaign level for the viewer and decides where the player goes when it ends. Before
 * loading it removes the chat side bar, and after loading it moves the camera to the castle and
 * then dismisses the versus screen. A restored battle replays its dialog sequence on arrival. The
 * choices rest on the typed setup, and the default WorldSession steps serve where none applies.
 */
#include "sim/battle/setups/attacks/campaign_world_session.h"

#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_campaign.h"
#include "records/config/meta.h"
#include "sim/battle/setups/attacks/battle_view_tasks.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/world/tile_world.h"

namespace vorn {

TickRoutine CampaignWorldSession::OnBeforeWorldViewLoaded() {
  Presenter().RemoveChatSideBar();
  if (TypedSetup().Defender()->name.empty()) return WorldSession::OnBeforeWorldViewLoaded();
  return BeforeBattleViewLoadedTask(World(), TypedSetup().battleIntro);
}

TickRoutine CampaignWorldSession::OnAfterWorldViewLoaded() {
  if (const TileEntity* castle = FindDefendersCastle(World())) {
    Presenter().PlayCameraIntro(CampaignCameraIntro(*castle));
  }
  // The pause comes even when no castle was found, so the versus screen isn't dismissed at once.
  co_yield kCameraIntroSeconds;
  if (TypedSetup().Campaign().simulateBattle) {
    World().DisplayBridge().SetHud(config::HudType::Battle, true, false);
  }
  co_yield DismissVersusScreen(Presenter());
}

TickRoutine CampaignWorldSession::OnWorldViewArrival() {
  return TypedSetup().isRestoredBattle ? ResumeDialogSequence(World())
                                       : WorldSession::OnWorldViewArrival();
}

void CampaignWorldSession::OnEndOfSession() {
  if (World().IsFeatureEnabled(ClientFeatureType::BattleMenuAfterBattle) && CampaignGoesOn()) {
    Presenter().GoToBattleSelectScreen(true);
  } else {
    WorldSession::OnEndOfSession();
  }
}

// A level without a node never goes on, so its session ends the ordinary way.
bool CampaignWorldSession::CampaignGoesOn() const {
  const UserProfile* user = TypedSetup().User();
  const PlayerCampaignNode* node = TypedSetup().PlayerNode();
  return user && user->Info().HasSwitch("tutorialfinished") && node && !node->Group().IsComplete();
}

}  // namespace vorn
