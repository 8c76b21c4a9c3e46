// Any alliance, ui/together/alliance/profile: its flag and what it says of itself, its members, the
// ways in and out of it, and on a tab of their own its past wars.
#pragma once

#include "records/forward.h"
#include "screens/together/rankings/member_list_dialog.h"

namespace vorn {

class AllianceTypeSymbol;
class BooleanSwitcher;
class ButtonSymbol;
class EmblemSymbol;
class Label;
class QVPooledUITable;
class ResourceAmountSymbol;
class Sprite;

class AllianceProfileDialog : public MemberListDialog {
 public:
  // One of the registry's; without one the user's own, and null if he has none.
  static AllianceProfileDialog* Show(const Alliance* alliance = nullptr);
  static AllianceProfileDialog* Show(const model::AllianceTO& alliance);

  void Declare(Settings& settings) override;

 private:
  static AllianceProfileDialog* ShowKnown(Alliance& alliance);
  void OnFirstFrame() override;

  bool IsOwn() const;
  void ShowInfo();
  void ShowMemberCount();
  void ShowTab(int32_t index);
  void ShowWarHistory();

  void JoinClicked();
  void LeaveClicked();
  void ReportClicked();

  Handle<EmblemSymbol> flag_;
  Handle<SceneObject> picture_;  // the coast and the cloth are those of its faction
  Handle<Label> mottoLabel_;
  Handle<AllianceTypeSymbol> openClose_;
  Handle<Label> memberCountLabel_;
  Handle<ResourceAmountSymbol> allianceHonor_;  // of all members, once they are known
  Handle<SceneObject> eliteWars_;               // only where they are counted apart
  Handle<Label> warsWonLabel_, eliteWarsWonLabel_;
  Handle<Sprite> leagueSprite_;
  Handle<BooleanSwitcher> ownAllianceSwitch_;
  Handle<ButtonSymbol> joinButton_;
  Handle<SceneObject> reportButton_;

  Handle<SceneObject> tabs_;  // only with the feature warHistory
  Handle<QVPooledUITable> warHistoryTable_;
  Handle<SceneObject> loadingWars_, offlineWars_;
  Subscription onWars_;

  Alliance* alliance_ = nullptr;  // the registry's
};

}  // namespace vorn
