// What some places of a contest earn, with its pictures: ui/together/contests/prize_card.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "model/contests/reward_buckets.h"

namespace vorn {

class Label;
class QVUIGrid;

class PrizeCard : public Component {
 public:
  void Show(const RewardBucket<int32_t>& bucket);  // of places, from 1

  void Declare(Settings& settings) override;

 private:
  Handle<Label> places_;
  Handle<QVUIGrid> prizes_;
};

}  // namespace vorn
