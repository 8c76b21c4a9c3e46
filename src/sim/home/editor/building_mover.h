// Drags the selected buildings across the base. One that is dropped where it can't stand floats
// there, until it is moved again or its place is freed. Positions are on the ground [tiles].
#pragma once

#include <vector>

#include "foundation/collections/event.h"
#include "foundation/math/vector3.h"

namespace vorn {

class BuildingSelection;
class EditJournal;
class EditMode;
class TileEntity;

class BuildingMover {
 public:
  BuildingMover(EditMode& editMode, BuildingSelection& selection, EditJournal& journal)
      : editMode_(editMode), selection_(selection), journal_(journal) {}

  // ---- A drag. EditMode::movingChanged tells of its start and its end ----
  bool Moving() const { return moving_; }
  // Those that can't be moved leave the selection. The others are dragged until the drag stops.
  void StartMoving(Vector3 groundPosition);
  void UpdateMoving(Vector3 groundPosition);  // by whole tiles
  void StopMoving();
  Event<> movingTileChanged;

  bool IsMovingValid() const;  // every selected building can stand where it is
  // The building of its own size on which the only dragged one lies: they would change places.
  TileEntity* GetSpotSwappableEntity() const;

  // ---- A quarter turn of three or more about their middle ----
  bool CanRotate() const;
  void RotateLeft() { Rotate(1); }
  void RotateRight() { Rotate(-1); }

  // ---- Floating buildings ----
  const std::vector<TileEntity*>& InvalidItems() const { return invalidItems_; }
  // If it lies on just one building, it lands, and that one floats and is selected instead.
  void LiftBuildingUnder(TileEntity& floating);
  // Lands each on the nearest free place. False when some find none.
  bool AutoResolve();

  // ---- For the editor, when buildings come and go ----
  void Forget(TileEntity& building);
  void ForgetAll() { invalidItems_.clear(); }
  // The building that an upgrade has made floats or is dragged in the place of its predecessor.
  void FollowUpgrade(TileEntity& successor);

 private:
  void Rotate(float sense);
  void Swap(TileEntity& dragged, TileEntity& other);
  void Land(TileEntity& building);
  void Float(TileEntity& building);
  void TryPlaceInvalids();

  EditMode& editMode_;
  BuildingSelection& selection_;
  EditJournal& journal_;

  bool moving_ = false;
  std::vector<TileEntity*> dragged_;  // the selection may change under a drag
  Vector3 startedMovingPosition_;
  Vector3 lastMoveDelta_;
  std::vector<TileEntity*> invalidItems_;
};

}  // namespace vorn
