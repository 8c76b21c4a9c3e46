// Shows the player how to drag: a hand takes something at one point and brings it to another, over
// and over, for as long as a script wants it. There is one demonstration at a time.
#pragma once

#include <string_view>

#include "engine/scene/scene_object.h"
#include "records/config/action.h"

namespace vorn {

class ClipPlayer;
class DeployTroopTargetView;
class UIScalingSprite;

class ActionDemonstrateDrag : public Component {
 public:
  // The one that is shown goes on with it. Null if the config names no template.
  static ActionDemonstrateDrag* Show(const config::DemonstrateDragAction& action);

  // In the simulation's space; the origin for a point of the interface, and where nothing matches.
  static Vector3 GetWorldPosition(const config::DragPoint* point);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroyed() override;

  void Demonstrate(const config::DemonstrateDragAction& action);
  FrameRoutine Drag();
  FrameRoutine HoldAt(const veskel::Box<config::DragPoint>& point, std::string_view first,
                      std::string_view then);
  void SetupDragPoint(const config::DragPoint* point);
  Vector3 GetDragPointPosition(const config::DragPoint* point) const;

  Handle<SceneObject> overlayRoot_;  // what the hand carries
  Handle<UIScalingSprite> overlaySprite_;
  Handle<ClipPlayer> clips_;

  config::DemonstrateDragAction action_;
  Handle<DeployTroopTargetView> deployTarget_;
  bool invalidated_ = false;
  bool hadDragSinceInvalidate_ = false;
};

}  // namespace vorn
