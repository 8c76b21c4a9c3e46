// A menu that stays beside a piece of the interface and above the screen's lower edge. A tap
// anywhere else closes it. Its object has a panel.
#pragma once

#include <optional>

#include "engine/scene/scene_object.h"

namespace vorn {

class Widget;

class BaseContextMenuOverlay : public Component {
 public:
  void Track(SceneObject& element, Vector3 offset = {});  // [units] from the element's origin
  virtual void Close() { Object().Destroy(); }

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 protected:
  virtual void CloseFromBackground() { Close(); }
  virtual void OnFitWithinScreenOffset(Vector3 /*raisedBy*/) {}  // for an arrow that must not move

  // Who overrides one of these calls it too.
  void OnFirstFrame() override;
  void OnLateFrame() override;

 private:
  void FitWithinScreen();

  Handle<Widget> boundWidget_;  // what must stay on the screen
  Handle<SceneObject> element_;
  Vector3 offset_;
  std::optional<Vector3> placedFor_;  // the element's position in the world
};

}  // namespace vorn
