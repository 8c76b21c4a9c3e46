// Turns the player's touches on the home base into the editor's operations. A tap selects, a hold
// begins an edit; in edit mode a drag moves the selection, or draws a rectangle round buildings.
// Meanwhile the camera holds still.
#pragma once

#include <cstdint>
#include <optional>

#include "foundation/math/color.h"
#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"
#include "screens/home/edit/editor_dependent.h"

namespace vorn {

class TileEntity;
class TouchTimerRing;

class BuildingTouch : public EditorDependent {
 public:
  bool selectable = true;  // off, no press selects
  Event<> pressedBuildingInEditMode;

  void Declare(Settings& settings) override;

 private:
  // One that began on the world.
  struct Press {
    Vector2 start;                   // [pixels]
    TileEntity* building = nullptr;  // null also once it has been dealt with
    float seconds = 0;
    bool hasLeftItsStart = false;
  };

  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override { ReadInput(); }

  void ReadInput();
  bool IsCameraDraggable();

  void BeginPress();
  void OfferPress(TileEntity& building);
  void ContinuePress();
  void ScrollAtTheEdge();
  void ContinueLongPress();
  void UpdateMultiSelect();
  void EndPress();
  void Drop(const Press& press);
  void Tap(const Press& press);
  void EndMultiSelectMode();

  Vector3 GetGroundPositionOfMouse() const;

  Handle<TouchTimerRing> touchRing_;
  float touchToEditModeDelay_ = 0.5f;  // [s]
  Color multiSelectColor_;

  WorldEditor* editor_ = nullptr;
  std::optional<Press> press_;
  float secondsAtEdge_ = 0;  // of a dragged building, near that of the screen
  int64_t readInFrame_ = -1;
};

}  // namespace vorn
