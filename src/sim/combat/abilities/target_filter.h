// Whom a caster may cast at: by side, by tags, and by whether they can be targeted at all. A search
// makes one filter and asks it about every candidate; it goes stale when the caster changes sides.
#pragma once

#include <span>
#include <string>

#include "records/config/enums.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

class TargetFilter {
 public:
  // Without an ability it accepts nobody.
  TargetFilter(const TileEntity& caster, const config::AbilityTemplate* ability);
  // No sides stand for enemies. A target needs one of the required tags, if there are any. The tag
  // lists must be the config's.
  TargetFilter(const TileEntity& caster, std::span<const config::AbilityTargets> sides,
               std::span<const std::string> requiredTags = {},
               std::span<const std::string> excludedTags = {});

  bool Accepts(const TileEntity& target) const {
    return AcceptsSide(target) && (!required_ || target.HasAnyTag(*required_)) &&
           !(excluded_ && target.HasAnyTag(*excluded_)) &&
           (ignoresTargetable_ || target.Targetable());
  }

  // A hacked caster belongs to its enemies, but never aims at itself as one of them.
  bool AcceptsSide(const TileEntity& target) const {
    if (&target.Owner() != side_) return enemies_ && &target != caster_;
    return &target == caster_ ? self_ : friends_;
  }

  // The owner of whom it accepts nothing; null when there is none.
  const EntityOwner* RefusedOwner() const { return friends_ || self_ ? nullptr : side_; }

 private:
  void Allow(std::span<const config::AbilityTargets> sides);
  void SetTags(std::span<const std::string> required, std::span<const std::string> excluded);

  const TileEntity* caster_;
  const EntityOwner* side_;
  const TagSet* required_ = nullptr;  // both the world's; null for an empty list
  const TagSet* excluded_ = nullptr;
  bool enemies_ = false;
  bool friends_ = false;
  bool self_ = false;
  bool ignoresTargetable_ = false;
};

}  // namespace vorn
