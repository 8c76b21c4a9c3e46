// Two buttons that page through a list, round and round: ui/parts/pager.
//
//   pager_->Setup(troops, [this] { return troop_; }, [this](int32_t, const Troop* one) { Show(one);
//   });
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class ButtonSymbol;

class PanelSelector : public Component {
 public:
  // `shown` gives the item that is shown now. While that is none, or null, the buttons do nothing.
  template <class Item>
  void Setup(std::vector<Item> items,
             std::type_identity_t<std::function<std::optional<Item>()>> shown,
             std::type_identity_t<std::function<void(int32_t index, const Item&)>> onSelected) {
    const auto count = static_cast<int32_t>(items.size());
    Connect(count > 0,
            [=, list = std::make_shared<std::vector<Item>>(std::move(items))](int32_t step) {
              const std::optional<Item> now = shown();
              if (!now) return;
              if constexpr (std::is_pointer_v<Item>) {
                if (!*now) return;
              }
              const auto found = std::ranges::find(*list, *now);
              const int32_t from = found == list->end() ? -1 : found - list->begin();
              const int32_t next = (from + count + step) % count;
              onSelected(next, (*list)[next]);
            });
  }

  void Declare(Settings& settings) override;

 private:
  void Connect(bool shown, const std::function<void(int32_t step)>& page);

  Handle<ButtonSymbol> prevButton_, nextButton_;  // either may be left out
};

}  // namespace vorn
