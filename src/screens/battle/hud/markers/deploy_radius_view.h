// The rings on the ground that show what a deployment would reach. One follows the mouse for as
// long as what it stands for is chosen; a fixed one shows a new player where to deploy.
#pragma once

#include <unordered_map>
#include <vector>

#include "foundation/math/color.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/entity/entity_status.h"
#include "view/world/world_dependent.h"

namespace vorn {

class MaterialTinter;
class TileEntity;
class TroopVisualiser;

class DeployRadiusView : public WorldDependent {
 public:
  void SetRange(float tiles);  // to the far side of the last one

  void Declare(Settings& settings) override;

 protected:
  // On the world's view; null without one, or if the config names no such ring.
  template <class T>
  static T* Create(const config::MavelAsset* (config::BattleConfig::*asset)() const) {
    return dynamic_cast<T*>(CreateAny(asset));
  }

  // To a point [tiles]. Not `valid`: the pointer isn't on the world.
  virtual void UpdatePosition(Vector2 point, bool valid);
  void SetColor(Color color);
  void ShowLandingZone() const;  // while it exists, also once everybody has landed
  void OnFrame() override;       // follows the mouse

 private:
  static DeployRadiusView* CreateAny(const config::MavelAsset* (config::BattleConfig::*asset)()
                                         const);

  Handle<SceneObject> ring_;  // one tile across
  Handle<MaterialTinter> tinter_;
};

// Of a troop or a combiner: bright where it could land, with the landing zone. Once the mouse rests
// there, it also shows what the troop would attack first.
class DeployTroopRadiusView : public DeployRadiusView {
 public:
  static DeployTroopRadiusView* Create(const config::EntityTemplate& unit);

 private:
  void UpdatePosition(Vector2 point, bool valid) override;
  void OnDestroyed() override { EndPreview(); }
  void EndPreview();

  const config::EntityTemplate* unit_ = nullptr;
  Vector2 lastPoint_{-1, -1};
  float secondsAtRest_ = 0;
  Handle<TroopVisualiser> visualiser_;
};

// Of a boost: bright where it would reach somebody. Those are marked, and fainter all whom it could
// reach elsewhere. One that brings troops has the landing zone shown again.
class DeployBoostRadiusView : public DeployRadiusView {
 public:
  static DeployBoostRadiusView* Create(const config::BattleBoost& boost);

 private:
  void UpdatePosition(Vector2 point, bool valid) override;
  void OnDestroyed() override { Mark({}); }
  Vector2 PlaceOf(TilePosition tile) const;  // of the effect of an order for there
  std::vector<TileEntity*> FindTargetableEntities() const;
  using Marks = std::unordered_map<TileEntity*, EntityStatus::HighlightMode>;
  void Mark(Marks marks);

  const config::BattleBoost* boost_ = nullptr;
  Marks marks_;
  Subscription onWorldEnding_;
};

// Stays where it was made, until it is destroyed.
class DeployTroopTargetView : public DeployRadiusView {
 public:
  static DeployTroopTargetView* Create(float x, float y);

 private:
  void OnFrame() override {}
};

}  // namespace vorn
