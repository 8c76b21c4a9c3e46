// One troop or combiner among those that a battle has used. In a replay it is covered while its
// unit isn't on the field.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class BattleDirector;
class ButtonSymbol;
class PortraitPanelSymbol;
class PowerCoreIndicator;
class TileEntity;
class TroopTooltips;

class TroopDeployed : public Component {
 public:
  // The record's id may also be that of a combiner's level.
  void Setup(const model::BattleTroopTO& record);
  const config::EntityTemplate* Template() const;  // null for an id that the config lacks
  void SetSelected(bool selected);

  // ---- In a replay ----
  TileEntity* FindUnit(const BattleDirector& director) const;  // null unless it can be followed
  void RefreshForEntity(const BattleDirector& director);

  Event<> clicked;  // only with the client feature ClickableReplayButtons

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<PortraitPanelSymbol> portrait_;
  Handle<ButtonSymbol> clickedButton_, tooltipButton_;
  Handle<SceneObject> selectedRoot_, cannotClickRoot_;
  Handle<PowerCoreIndicator> powerCoreIndicator_;
  Handle<TroopTooltips> tooltips_;

  const config::TroopTemplate* troop_ = nullptr;
  const config::CombinerLevelTemplate* combiner_ = nullptr;
};

}  // namespace vorn
