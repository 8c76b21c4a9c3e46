#include "sim/battle/staged_destruction.h"

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// Each castle lines the base up once more. A made-up layout of nothing but castles must not make
// that endless.
constexpr int kMaxCastles = 4;

bool FallsWith(const TileEntity& entity, const TileEntity& castle) {
  return (entity.TemplateAsTroop() || entity.TemplateAsBuilding()) && !entity.IsWall() &&
         &entity.Owner() == &castle.Owner() && entity.Status().Alive();
}

// Squared distances that differ by less than 1 count as equal. That is no strict order, and which
// of several such entities falls first is part of every recorded battle.
void SortFarthestFirst(std::vector<TileEntity*>& entities, Vector3 castle) {
  const auto comesBefore = [castle](const TileEntity* left, const TileEntity* right) {
    const int32_t order = TruncateToInt(SqrMagnitude(castle - right->ViewPosition()) -
                                        SqrMagnitude(castle - left->ViewPosition()));
    return order != 0 ? order < 0 : left->Id() > right->Id();
  };
  for (TileEntity* entity : std::exchange(entities, {}))
    InsertSorted(entities, entity, comesBefore);
}

}  // namespace

void StagedDestruction::Begin(const TileEntity& castle) {
  if (castlesFallen_ == kMaxCastles) return;
  ++castlesFallen_;
  intervalSeconds_ = castle.World().Data().WorldConfig().stagedDestructionInterval;
  castle.World().Entities().ForEachEntity(
      [&](TileEntity& entity) {
        if (FallsWith(entity, castle)) entities_.push_back(&entity);
        return true;
      },
      false);
  SortFarthestFirst(entities_, castle.ViewPosition());
}

void StagedDestruction::Tick(float deltaTime) {
  secondsSinceLast_ += deltaTime;
  if (secondsSinceLast_ <= intervalSeconds_) return;
  secondsSinceLast_ = 0;
  if (entities_.empty()) return;
  EntityStatus& status = entities_.back()->Status();
  if (status.Alive()) status.SetHealth(0);
  if (!status.Alive()) entities_.pop_back();  // it may have had a second chance
}

}  // namespace vorn
