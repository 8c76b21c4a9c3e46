// The player chooses his side: ui/scripts/faction_select shows all of them, and a tap on one opens
// ui/scripts/faction_details, where he joins it. Scripts open the first by its template.
#pragma once

#include <vector>

#include "engine/templates/object_template.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class FactionDetails;

class FactionSelectDialog : public BaseDialog {
 public:
  // He can't leave without having chosen.
  void CloseFromBackground() override {}
  void CloseFromEscKey() override {}

  // It stays until the details have faded in over it, and is back before they fade out. Else the
  // base would flash through between the two.
  void MovedToDialogQueue() override;
  void MovedDialogToTop() override;

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnFirstFrame() override;
  void SelectFaction(const config::FactionConfig& faction);
  void SwapTwoButtons();

  Handle<const ObjectTemplate> detailsDialog_;
  // In the order of the config's factions, that of the raids included.
  std::vector<Handle<FactionDetails>> factionDetails_;
  std::vector<Handle<ButtonSymbol>> factionButtons_;
  bool isUnderDetails_ = false;
};

class FactionDetailsDialog : public BaseDialog {
 public:
  void Setup(const config::FactionConfig& faction, FactionSelectDialog& parent);

  void Declare(Settings& settings) override;

 private:
  void OnTransitionedIn() override;
  void JoinClicked();

  Handle<FactionDetails> details_;
  Handle<ButtonSymbol> joinButton_;

  Handle<FactionSelectDialog> parent_;
  const config::FactionConfig* faction_ = nullptr;
};

}  // namespace vorn
