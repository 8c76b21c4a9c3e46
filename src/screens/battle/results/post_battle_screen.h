// The result of a battle, over its field: BattleResultInfo parts say how it went, and the player
// goes on from here or watches it again. The battle stands still meanwhile.
#pragma once

#include <vector>

#include "records/config/ui.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BattleDirector;
class BattleResultRewards;
class ShareReplayHandler;
class TileWorld;

class PostBattleScreen : public BaseDialog {
 public:
  using Look = const config::MavelAsset* (config::UIConfig::*)() const;
  // The finished battle or replay must be the primary world. Null without a template.
  static PostBattleScreen* Show(TileWorld& world, Look look = &config::UIConfig::postBattle);

  void CloseFromEscKey() override {}
  void Declare(Settings& settings) override;

 protected:
  TileWorld* World() const { return world_; }  // null once it has ended
  virtual void SetUpFor(BattleDirector& director);
  void TellOutcome(const BattleDirector& director);  // by its sounds
  virtual void GoOn(TileWorld& world);

 private:
  void OnFirstFrame() override;
  FrameRoutine SpeakOfResult();
  void HomeClicked();

  Handle<ShareReplayHandler> replayHandler_;
  std::vector<Handle<BattleResultRewards>> rewardAreas_;

  TileWorld* world_ = nullptr;
};

}  // namespace vorn
