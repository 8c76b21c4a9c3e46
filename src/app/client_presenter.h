// The last of the presenters: it forwards to the screens what a world's session asks of them.
#pragma once

#include "engine/scene/handle.h"
#include "system/routines/frame_routine.h"
#include "view/travel/travel_presenter.h"

namespace vorn {

class BasicDialog;

class ClientPresenter : public TravelPresenter {
 public:
  void RemoveChatSideBar() override;
  void ShowVersusScreen(TileWorld& world) override;
  std::optional<VersusScreen> GetVersusScreen() const override;
  void FadeOutVersusScreen() override;
  void LoadHomeHud() override;
  bool SetHomeHudVisible(bool visible) override;
  void ShowLanguageTabIfChanged() override;
  void ShowReplayHud(TileWorld& world) override;
  void ShowVisitHud(TileWorld& world) override;
  void ShowResumeDialog(TileWorld& world) override;
  bool IsResumeDialogOpen() const override { return isResuming_; }
  void GoToBattleSelectScreen(bool ofCampaign) override;
  void GoToRaidScreen() override;
  void ShowPostBattleScreen(TileWorld& world) override;

 private:
  FrameRoutine ResumeOnceRead(Handle<BasicDialog> notice);

  bool isResuming_ = false;  // the battle waits
};

}  // namespace vorn
