// The result of a battle, over its field: BattleResultInfo parts say how it went, and the player
// goes on from here or watches it again. The battle stands still meanwhile.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BattleDirector;
class BattleResultRewards;
class ShareReplayHandler;
class TileWorld;

class PostBattleScreen : public BaseDialog {
 public:
  // The finished battle or replay must be the primary world. Null without a template.
  static PostBattleScreen* Show(TileWorld& world);

  void CloseFromEscKey() override {}
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void SetUpFor(BattleDirector& director);
  FrameRoutine SpeakOfResult();
  void HomeClicked();

  Handle<ShareReplayHandler> replayHandler_;
  Handle<BattleResultRewards> rewardArea_;

  TileWorld* world_ = nullptr;  // null once it has ended
};

}  // namespace vorn
