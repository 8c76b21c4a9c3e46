/*
 * Opens a tooltip for a widget and keeps it beside that widget. ShowTooltip chooses the content
 * and the look; Open then closes the anchor's earlier tooltip and puts a new one into the overlay.
 * UpdatePosition measures the widget and the tooltip and moves the latter, at once and again in
 * each late frame, so that it follows a widget that moves. CustomTextTooltipAnchor goes the same
 * way with its own texts.
 */
#include "ui/tooltips/tooltip_anchor.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/ui_utils.h"
#include "model/context/analytics.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// A null asset stands for the config's default. The result is null after a failed load, so callers
// have to test it.
const ObjectTemplate* LoadTooltipLook(const config::MavelAsset* asset) {
  if (!asset) asset = Data().UIConfig().defaultTooltipPrefab();
  const auto* look = Service<ResourceLoader>().Load<ObjectTemplate>(asset);
  if (!look) Logger::WarnCh(LogChannels::Config, "Failed to load prefab", asset ? asset->id : "");
  return look;
}

// Takes a point relative to the screen's middle. One at (-300, -100) is left of it and below, and
// gets RightAndUp; the middle itself gets LeftAndUp.
TooltipPosition TowardsTheMiddle(Vector2 from) {
  using enum TooltipPosition;
  if (from.x < 0) return from.y <= 0 ? RightAndUp : RightAndDown;
  return from.y <= 0 ? LeftAndUp : LeftAndDown;
}

// Of the tooltip's origin, round which it has `tip`.
Vector2 PlaceBeside(const Rect& anchor, const Rect& tip, TooltipPosition position, float gap) {
  using enum TooltipPosition;
  // The level values line up two edges, while after and before put the tip past the anchor. With
  // an anchor from 100 to 140 in x, a tip from -50 to 50 and a gap of 10, after.x is 140 + 50 + 10
  // = 200, so the tip begins at 150; before.x is 100 - 50 - 10 = 40, so it ends at 90.
  const Vector2 levelMin = anchor.Min() - tip.Min(), levelMax = anchor.Max() - tip.Max();
  const Vector2 after = anchor.Max() - tip.Min() + Vector2{gap, gap};
  const Vector2 before = anchor.Min() - tip.Max() - Vector2{gap, gap};
  // clang-format off
  switch (position) {
    case RightAndUp:   return {after.x, levelMin.y};
    case LeftAndUp:    return {before.x, levelMin.y};
    case RightAndDown: return {after.x, levelMax.y};
    case LeftAndDown:  return {before.x, levelMax.y};
    case BelowLeft:    return {levelMin.x, after.y};
    case BelowRight:   return {levelMax.x, after.y};
    case AboveLeft:    return {levelMin.x, before.y};
    case AboveRight:   return {levelMax.x, before.y};
    // Auto has no place of its own; UpdatePosition turns it into one of the others first.
    default:           return {};
  }
  // clang-format on
}

}  // namespace

void TooltipAnchor::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Add("tooltipKey", tooltipKey);
  settings.Add("ctaEnabled", ctaEnabled);
  settings.Add("opensOnTap", opensOnTap_);
  settings.Add("tooltipPosition", position_);
  settings.Add("constrainWithinViewport", constrainWithinViewport_);
  settings.Add("tooltipGap", gap_);
  // ShowTooltip is virtual, so in a CustomTextTooltipAnchor this action runs the override.
  settings.Action("ShowTooltip", this, &TooltipAnchor::ShowTooltip);
}

void TooltipAnchor::OnClick() {
  if (opensOnTap_) ShowTooltip();
}

void TooltipAnchor::ShowTooltip() {
  const config::TooltipConfig* record = Data().GetTooltipConfigById(tooltipKey);
  // A record wins over a requirement. With neither, nothing is tracked and a tooltip that is
  // already open stays.
  if (!record && !tooltipRequirement) {
    return Logger::InfoCh(LogChannels::Tooltips, "Missing tooltip", tooltipKey);
  }
  TrackEvent(Online().Context(), "app.tooltip", {{"ig_item", tooltipKey}});
  const ObjectTemplate* look = LoadTooltipLook(record ? record->prefab() : nullptr);
  Tooltip* tooltip = look ? Open(*look) : nullptr;
  if (!tooltip) return;

  // Has to precede Setup, which decides about the button.
  tooltip->ignoreContextForCta = ignoreContextForCta;
  if (record) {
    tooltip->Setup(*record, ctaEnabled);
  } else {
    tooltip->Setup(requirementTitle, tooltipRequirement, ctaEnabled);
  }
  // Comes after the texts, since they can change the bounds that are measured.
  UpdatePosition();
}

Tooltip* TooltipAnchor::Open(const ObjectTemplate& look) {
  // This also empties displayed_, so the result is null if there is no overlay.
  Close();
  if (TooltipOverlay* overlay = TooltipOverlay::Show()) {
    displayed_ = UIUtils::AddChild(overlay->Object(), look).Get<Tooltip>();
  }
  return displayed_;
}

void TooltipAnchor::Close() {
  if (Tooltip* tooltip = std::exchange(displayed_, nullptr)) tooltip->Object().Destroy();
}

void TooltipAnchor::UpdatePosition() {
  if (!displayed_) return;
  const RootUI& root = RootUI::Instance();
  const Rect anchor = WidgetBounds(Object(), root.Object());
  const TooltipPosition position =
      position_ == TooltipPosition::Auto ? TowardsTheMiddle(anchor.Center()) : position_;
  // The arrow is chosen before the tip is measured, as it may count towards the bounds.
  displayed_->SetPosition(position);

  const Rect tip = WidgetBounds(displayed_->Object());
  Vector2 place = PlaceBeside(anchor, tip, position, gap_);
  if (constrainWithinViewport_) {
    const float edge = root.Width() / 2.0f - gap_;
    // With a root 1000 wide and a gap of 10, edge is 490, and a tip that reaches 50 to the right
    // of its origin is held at 440 or less. The left limit is applied last, so it wins if both
    // can't be met. The height isn't limited.
    place.x = std::max(std::min(place.x, edge - tip.Max().x), -edge - tip.x);
  }
  displayed_->Object().SetLocalPosition({place.x, place.y, 0});
}

void CustomTextTooltipAnchor::Declare(Settings& settings) {
  TooltipAnchor::Declare(settings);
  settings.Add("tooltipLook", look_);
}

void CustomTextTooltipAnchor::Set(std::string title, std::string desc) {
  title_ = std::move(title);
  desc_ = std::move(desc);
}

void CustomTextTooltipAnchor::SetLook(const config::MavelAsset* look) {
  // If this load fails, look_ is null and ShowTooltip falls back on the default.
  if (look) look_ = LoadTooltipLook(look);
}

void CustomTextTooltipAnchor::ShowTooltip() {
  if (title_.empty() && desc_.empty()) return;
  if (!look_) look_ = LoadTooltipLook(nullptr);
  Tooltip* tooltip = look_ ? Open(*look_) : nullptr;
  if (!tooltip) return;
  tooltip->SetUpTextDirectly(title_, desc_);
  UpdatePosition();
}

REGISTER_COMPONENT(TooltipAnchor);
REGISTER_COMPONENT(CustomTextTooltipAnchor);

}  // namespace vorn
