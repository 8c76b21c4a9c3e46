// A charge at work: it keeps its effects on the buildings beside the charged one, on that building
// itself and on the castle.
#pragma once

#include <array>
#include <functional>

#include "foundation/collections/event.h"
#include "records/forward.h"
#include "sim/combat/effects/custom_effects_manager.h"

namespace vorn {

class TileContainer;

class BuildingAdjacentEffectCharge {
 public:
  // `wake` is called when it needs an Update again. It needs a first one too.
  BuildingAdjacentEffectCharge(TileEntity& building,
                               const config::BuildingChargeAdjacentEffect& charge,
                               std::function<void()> wake);

  // Does nothing unless the building has moved, its work has begun or ended, or a neighbour
  // changed.
  void Update();
  void End();

 private:
  static constexpr size_t kSides = 4;

  void Invalidate();
  void WatchNeighbours();
  void ApplyToSelfAndCastle();

  TileEntity& building_;
  const config::BuildingChargeAdjacentEffect& charge_;
  const std::function<void()> wake_;
  CustomEffectsManager forNeighbours_;
  CustomEffectsManager forCastle_;
  CustomEffectsManager forSelf_;
  bool invalidated_ = true;
  std::array<TileContainer*, kSides> sides_{};  // the tile at the middle of each; null off the grid
  std::array<Subscription, kSides> onNeighbourChanged_;
  Subscription onMoved_;
  Subscription onWorkStarted_;
  Subscription onWorkFinished_;
};

}  // namespace vorn
