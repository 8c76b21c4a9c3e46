// Whether a building is selected, and its drag across the base in edit mode. A dragged building
// floats, and lets go of its tiles while it hovers over another.
#pragma once

#include <cstdint>

#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntitySelectable : public EntityComponent {
 public:
  EntitySelectable() { SetTicking(false); }
  void Tick(float deltaTime) override;

  bool Selected() const { return selected_; }
  void SetSelected(bool selected);
  bool IsSelectableByAttacker() const;
  Event<EntitySelectable&, bool> selectionChanged;

  bool placeholder = false;  // the building is being placed and doesn't exist yet

  // ---- The drag ----
  bool Movable() const;
  bool HasMovableTag() const;
  bool Moving() const { return moving_; }
  void SetMoving(bool moving);  // nobody is told
  bool moved = false;           // the drag has changed its place
  Vector3 positionBeforeMove;   // its centre, on the ground

  void StartMoving();
  void UpdateMoving(Vector3 deltaGroundPosition);  // since the start of the drag
  void FinishMoving();                             // where it is, be that valid or not
  void CancelMoving();  // back to its start; nobody needs it yet, for the editor can undo a move

  // On the map, and on no tile that another building holds.
  bool IsValidAt(Vector3 center) const;
  bool IsValid() const { return IsValidAt(CenterPosition() - floatingOffset_); }

  Event<EntitySelectable&> startedMoving;
  Event<EntitySelectable&, Vector3> finishedMoving;  // with where it was
  Event<EntitySelectable&> cancelledMoving;

 private:
  void StopMoving();

  bool selected_ = false;
  bool moving_ = false;
  Vector3 floatingOffset_;  // upwards
  float floatingHeight_ = 0;
  int32_t floatingTick_ = 0;
};

}  // namespace vorn
