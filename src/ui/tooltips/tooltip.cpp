/*
 * Fills a tooltip's labels, button and arrow, and keeps the overlay under which tooltips open.
 * Both forms of Setup write the texts first, which hides the button, and then bring it back
 * through ShowCta if it is allowed. The overlay's handle lies in a service that Show and IsOpen
 * share. The overlay destroys itself on Escape, or on a release of the pointer once its first
 * frames have passed.
 */
#include "ui/tooltips/tooltip.h"

#include "config/game_data.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/root_ui.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

struct OpenTooltips {
  Handle<TooltipOverlay> overlay;
};

bool IsBattleContext(const config::ClientContext& context) {
  return dynamic_cast<const config::InBattleContext*>(&context) != nullptr;
}

}  // namespace

void Tooltip::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("title", title_);
  settings.Add("desc", desc_);
  settings.Add("secondaryDesc", secondaryDesc_);
  settings.Add("cta", cta_);
  const std::array<std::string_view, 8> arrows = {
      "arrowToLeftBottom", "arrowToRightBottom", "arrowToLeftTop",    "arrowToRightTop",
      "arrowToAboveRight", "arrowToAboveLeft",   "arrowToBelowRight", "arrowToBelowLeft"};
  // Shifted by one, because slot 0 belongs to Auto and has no arrow: arrowToLeftBottom lands in
  // slot 1, which is RightAndUp.
  for (size_t i = 0; i < arrows.size(); ++i) settings.Add(arrows[i], arrows_[i + 1]);
}

void Tooltip::Setup(const config::TooltipConfig& record, bool allowCta) {
  SetUpTextDirectly(Lang::Tran(record.title), Lang::Tran(record.description));
  if (!allowCta || record.ctaText.empty() || record.actions.empty()) return;
  // The handler refers to the record and doesn't copy it, so the record must outlive the button's
  // use.
  ShowCta(Lang::Tran(record.ctaText),
          [&record] { Session::Instance().Actions().Run(record.actions); });
}

void Tooltip::Setup(std::string title, PredicatePtr requirement, bool allowCta) {
  SetUpTextDirectly(std::move(title), requirement->GetShortMessage({User()}));
  if (!allowCta) return;
  ShowCta(Lang::Tran("button-show-me", "Show me"),
          [requirement] { requirement->Act({User()}, {}); });
}

void Tooltip::SetUpTextDirectly(std::string title, std::string desc, std::string secondaryDesc) {
  SetTitle(std::move(title));
  PopulateUtil::Activate(desc_, std::move(desc));
  PopulateUtil::Activate(secondaryDesc_, std::move(secondaryDesc));
  // Clears away the button of an earlier setup, which is why ShowCta has to come after this.
  SceneObjectUtils::SetActiveIfExists(cta_, false);
}

void Tooltip::SetTitle(std::string title) {
  PopulateUtil::Activate(title_, std::move(title));
}

void Tooltip::ShowCta(std::string text, std::function<void()> action) {
  // Leaves the button as it is, which after SetUpTextDirectly means hidden. ignoreContextForCta is
  // read here, so it must be set before Setup.
  if (!cta_ || (!ignoreContextForCta && Session::Instance().Context().Contains(IsBattleContext))) {
    return;
  }
  cta_->Object().SetActive(true);
  cta_->SetText(std::move(text));
  cta_->ResetOnClick(*this, std::move(action));
}

void Tooltip::SetPosition(TooltipPosition position) {
  // Goes through all slots, so the arrow of an earlier position disappears. Auto matches slot 0,
  // which Declare leaves empty, and so shows none.
  for (size_t i = 0; i < arrows_.size(); ++i) {
    SceneObjectUtils::SetActiveIfExists(arrows_[i], i == static_cast<size_t>(position));
  }
}

TooltipOverlay* TooltipOverlay::Show() {
  Handle<TooltipOverlay>& overlay = Service<OpenTooltips>().overlay;
  if (!overlay) {
    overlay = RootUI::AddPrefab<TooltipOverlay>(
        Service<ResourceLoader>().Load<ObjectTemplate>(Data().UIConfig().tooltipOverlayPrefab()));
  }
  // A tap on another anchor opens its tooltip with the release that would close this overlay.
  if (overlay && overlay->framesBeforeClosing_ == 0 && Service<Input>().PointerUp()) {
    // Emptying the handle first makes the second Show build a new overlay. That one starts with 2
    // frames left and fails this test, so the recursion ends there.
    std::exchange(overlay, nullptr)->Object().Destroy();
    return Show();
  }
  return overlay;
}

bool TooltipOverlay::IsOpen() {
  return Service<OpenTooltips>().overlay != nullptr;
}

// Touches are told before this, so a tap on a tooltip's button has been delivered.
void TooltipOverlay::OnFrame() {
  AwaitEscape(*this, [this] { Object().Destroy(); });
  // Starting from 2, the first two calls ignore a release, and the third is the first that can
  // close the overlay.
  if (framesBeforeClosing_ > 0) {
    --framesBeforeClosing_;
  } else if (Service<Input>().PointerUp()) {
    Object().Destroy();
  }
}

REGISTER_COMPONENT(Tooltip);
REGISTER_COMPONENT(TooltipOverlay);

}  // namespace vorn
