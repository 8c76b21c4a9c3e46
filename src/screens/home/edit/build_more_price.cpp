// What one more piece of the selected wall costs, on the button that buys it:
// ui/home/edit/build_more.
#include <vector>

#include "config/operations/resources.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "screens/home/edit/editor_dependent.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

class BuildMorePrice : public EditorDependent {
 public:
  void Declare(Settings& settings) override {
    EditorDependent::Declare(settings);
    settings.Require("price", price_);
  }

 private:
  void OnCreated() override {
    if (WorldEditor* editor = FindEditor()) Listen(editor->Selection().changed, [this] { Show(); });
  }
  void OnEnabled() override { Show(); }

  void Show() {
    const WorldEditor* editor = FindEditor();
    const config::BuildingTemplate* next = editor ? editor->GetBuildMoreTemplate() : nullptr;
    if (!next) return;
    std::vector<config::Resource> costs = next->costs;
    const int32_t pieces = editor->PlacingEntity() ? 2 : 1;  // with the one that he is placing
    for (config::Resource& cost : costs) cost = Multiply(cost, pieces);
    ShowCosts({&price_, 1}, costs);
  }

  Handle<ResourceAmountSymbol> price_;
};

}  // namespace

REGISTER_COMPONENT(BuildMorePrice);

}  // namespace vorn
