// The troops of one team of the collection, ui/army/collections/team: those of one number of stars
// stand on a stage, with who is missing as a hologram.
#pragma once

#include <optional>
#include <vector>

#include "model/collections/collection_team.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BarSymbol;
class Label;
class PortraitPanelSymbol;
class TroopStarComponent;

// The card below a troop on the stage.
class CollectionsTeamPlace : public Component {
 public:
  void Setup(const config::TroopTemplate& troop, bool isMissing);

  void Declare(Settings& settings) override;

 private:
  void Tapped();

  Handle<PortraitPanelSymbol> troop_;
  Handle<SceneObject> missing_;
  const config::TroopTemplate* shown_ = nullptr;
  bool isMissing_ = false;
};

class CollectionsTeamDialog : public BaseDialog {
 public:
  static void Show(const config::TroopGroup& group);

  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;
  bool HasStars(int32_t stars) const;
  void ShowStars(int32_t stars);
  void ShowPads();
  void StageTapped();
  void NextClicked() { ShowStars(stars_ + 1); }
  void PreviousClicked() { ShowStars(stars_ - 1); }

  Handle<Label> title_, troopGroupCollected_;
  Handle<TroopStarComponent> rating_;
  Handle<SceneObject> hint_;  // who is missing can be tapped
  Handle<BarSymbol> progressBar_;
  Handle<SceneObject> leftButton_, rightButton_, places_;
  Handle<ObjectTemplate> placeTemplate_;

  std::optional<CollectionTeam> team_;
  int32_t stars_ = 0;
  std::vector<Handle<CollectionsTeamPlace>> cards_;
};

}  // namespace vorn
