// Introduces the opponent while the battle loads: who he is, what there is to win, and the squad
// that attacks him. It lies over the curtain.
#pragma once

#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BattleResultRewards;
class ClipPlayer;
class EmblemSymbol;
class Label;
class ProgressBar;
class QVUIGrid;
class TileWorld;
class UIScalingSprite;
class WorldSetup;
struct WorldPlayerInfo;

class PreBattleScreen : public BaseDialog {
 public:
  // There is one at a time, which is filled again. Without a world it is empty: the opponent is
  // still looked for. Null without a template.
  static PreBattleScreen* Show(TileWorld* world);
  static PreBattleScreen* Find();

  // ---- For the battle that waits behind it ----
  bool Skipped() const { return skipped_; }    // by a tap, which also hurries its entrance
  bool Finished() const { return finished_; }  // its entrance
  float SecondsShown() const;                  // since it was last filled
  float MinimumDisplayTime() const { return minimumDisplayTime_; }  // [s]
  void FadeOut();  // as soon as no curtain is left behind it, and it goes

  // The travel to a battle closes all dialogs, but this one introduces that.
  void Close() override;
  void CloseFromEscKey() override { skipped_ = true; }
  bool HasBlurredBackground() const override { return false; }
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void TransitionDialogIn() override;
  void IntroduceFound();
  void StartFading();
  void ShowProgress();
  std::string GetTrackingAppFunnelPage() const override { return "battleIntro"; }

  void Set(TileWorld* world);
  void ShowDefender(const WorldSetup& setup);
  std::string DescribeRole(const WorldPlayerInfo& defender) const;
  void ShowAvatar(const WorldSetup& setup);
  void ShowAttacker(const WorldSetup& setup);

  Handle<Label> name_, alliance_, role_, attackerName_;
  std::vector<Handle<BattleResultRewards>> rewardAreas_;
  Handle<BattleResultRewards> eventRewardArea_;
  Handle<SceneObject> tournamentNote_;
  Handle<EmblemSymbol> avatar_;
  Handle<SceneObject> noAvatar_;
  Handle<UIScalingSprite> island_;  // of whom has no avatar
  Handle<SceneObject> target_;      // without a picture of that
  Handle<SceneObject> defenderLand_;
  Handle<SceneObject> troopPanel_;
  Handle<Label> squadTitle_;
  Handle<Label> troopExperience_;  // what each troop could learn
  Handle<QVUIGrid> troopGrid_;
  std::vector<Handle<SceneObject>> whenKnown_, whenUnknown_;  // the opponent
  Handle<Label> progressText_;                                // what the curtain behind it tells
  Handle<ProgressBar> progressBar_;
  std::string foundClip_;  // the opponent's entrance, when he had to be looked for
  float minimumDisplayTime_ = 5;

  Handle<ClipPlayer> animation_;
  bool skipped_ = false, finished_ = false, leaving_ = false;
  double shownAt_ = 0;  // [s] real time
};

}  // namespace vorn
