// One growing pool for each kind of projectile. An instance gets its view components when it is
// made, and keeps them from flight to flight.
#pragma once

#include <map>
#include <utility>

#include "records/forward.h"
#include "view/entities/model_factory.h"

namespace vorn {

class TileWorld;

class ProjectileModelFactory : public Component {
 public:
  static ProjectileModelFactory& Create(const TileWorld& world, SceneObject& parent);

  // Inactive. `prepare` gets every instance that is made within this call. Null, and logged, for a
  // projectile without a model.
  Model* Get(const config::ProjectileTemplate& projectile, const config::FactionConfig* faction,
             const PrepareInstance& prepare);

  void Clear();  // destroys every instance, in flight or not

 private:
  Pool& MakePool(const config::ProjectileTemplate& projectile, const config::MavelAsset& asset);

  using Look = std::pair<const config::ProjectileTemplate*, const config::MavelAsset*>;

  const TileWorld* world_ = nullptr;
  std::map<Look, Handle<Pool>> pools_;  // both sides may fire the same, each in its own look
};

}  // namespace vorn
