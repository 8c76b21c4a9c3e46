// The seats of one role, ui/together/alliance/seats, taken and free. A tap on one chooses who is to
// have it.
#pragma once

#include "records/forward.h"
#include "screens/together/alliance/own_alliance_dialog.h"

namespace vorn {

class AllianceMember;
class ButtonSymbol;
class EmblemSymbol;
class GenericSelectorGrid;
class Label;
class ResourceAmountSymbol;
class RoleSummary;

class RoleSetItem : public Component {
 public:
  void Populate(const config::AllianceRole& role, AllianceMember* holder);  // null for a free seat

  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> emptyContainer_, filledContainer_;
  Handle<SceneObject> handOver_;  // says what a tap on his own seat does
  Handle<Label> nameLabel_;
  Handle<EmblemSymbol> playerEmblem_;
  Handle<ResourceAmountSymbol> honorAmount_;
  Handle<ButtonSymbol> clearButton_;
};

class RoleSetDialog : public OwnAllianceDialog {
 public:
  static RoleSetDialog* Show(const ObjectTemplate* dialog, const config::AllianceRole& role);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void ShowSeats();

  Handle<RoleSummary> summary_;
  Handle<GenericSelectorGrid> grid_;

  const config::AllianceRole* role_ = nullptr;
};

}  // namespace vorn
