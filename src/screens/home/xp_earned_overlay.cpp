#include "screens/home/xp_earned_overlay.h"

#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/layout/layout.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void XpEarnedOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("amount", resource_);
  settings.Add("lingerSeconds", lingerSeconds_);
  settings.Add("flightSeconds", flightSeconds_);
}

void XpEarnedOverlay::Fly(int32_t amount, const TileEntity& from, const SceneObject& to,
                          std::function<void()> onFinished) {
  resource_->SetAmount(amount);
  Object().SetPosition(TileViewUtils::UIPositionFromWorldView(
      TileViewUtils::ModelToView(from.CenterPosition()), Object()));
  Layout::Settle(to);
  TweenTo(Object(), &SceneObject::Position, &SceneObject::SetPosition, to.Position(),
          flightSeconds_)
      .Delayed(lingerSeconds_)
      .With(Ease::kInOutCubic)
      .OnComplete([this, onFinished = std::move(onFinished)] {
        Object().Destroy();
        onFinished();
      });
}

REGISTER_COMPONENT(XpEarnedOverlay);

}  // namespace vorn
