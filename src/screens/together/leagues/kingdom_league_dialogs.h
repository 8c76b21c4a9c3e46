// The league of the user's alliance before its wars: what it takes to enter one, and then the wait
// for rivals. Each dialog belongs to a stage, and closes when that has gone by.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "screens/together/alliance/own_alliance_dialog.h"

namespace vorn {

struct AllianceInfo;
class ButtonSymbol;
class Countdown;
class Label;
class LeaguePromotionConfirmation;

// ui/together/leagues/inactive. Here an alliance also takes the step up that it has earned.
class KingdomLeagueInactiveDialog : public OwnAllianceDialog {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  void UpdateInterface();
  void ShowBonuses(const AllianceInfo& info);
  void StartClicked();
  void PromoteClicked();

  std::vector<Handle<SceneObject>> ways_;  // all that follows, while no promotion is confirmed
  std::vector<Handle<SceneObject>> promotionAvailable_, noPromotion_;
  std::vector<Handle<ButtonSymbol>> leadersButtons_;  // to start a league and to rise
  Handle<Label> disabledReason_;                      // why they don't answer
  Handle<SceneObject> promoteFrame_;
  Handle<Label> promoteDescription_, promoteStats_;  // a line for each bonus
  Handle<Label> membersLbl_;
  Handle<LeaguePromotionConfirmation> promotionConfirmation_;

  std::optional<int32_t> leagueLeft_;  // for the next; the server has yet to say so
};

// ui/together/leagues/waiting.
class KingdomLeagueWaitingDialog : public OwnAllianceDialog {
 public:
  void Close() override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  Handle<SceneObject> rivalsSought_, nextWar_;  // before the first war, and between two
  Handle<Countdown> countdown_;
};

}  // namespace vorn
