#include "screens/shared/toasts/alert_toast.h"

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "records/config/ui.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// The first from the left along a line. What floats over the world doesn't count: it moves.
const SceneObject* FindTouchable(const UiRoot& root, float left, float right, float y) {
  constexpr float kStep = 40;  // [units] narrower than any button
  for (float x = left; x < right + kStep; x += kStep) {
    const Vector2 point{std::min(x, right), y};
    const SceneObject* hit = Service<TouchRouter>().Raycast(root.ToScreen(point, root.Object()));
    const Panel* panel = hit ? hit->GetInParents<Panel>() : nullptr;
    if (panel && panel->Depth() >= 0) return hit;
  }
  return nullptr;
}

}  // namespace

AlertToast* AlertToast::AddToRootUI(std::string messageText, float seconds) {
  RemoveFromRootUI();
  auto* toast =
      RootUI::AddPrefab<AlertToast>(Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().alertToast(); }));
  if (!toast) return nullptr;
  Logger::InfoCh(LogChannels::UI, "AlertToast:" + messageText);
  toast->message_->SetText(std::move(messageText));
  toast->KeepOffHud();  // in its first picture, too
  toast->expireTime_ =
      DeviceClock::Now() + std::chrono::round<TimeSpan>(std::chrono::duration<float>(seconds));
  return toast;
}

void AlertToast::RemoveFromRootUI() {
  auto* last = RootUI::Instance().Object().GetInChildren<AlertToast>();
  if (!last) return;
  last->Object().SetActive(false);
  last->Object().Destroy();
}

// It stands at the screen's bottom. Where that would cover a button or a list, it stands above
// them, and there beside a panel that is as high. A dialog covers all of these.
void AlertToast::KeepOffHud() {
  if (RootUI::Instance().GetCurrentDialog()) return Place(/*isAbove=*/false, 0);
  constexpr float kGap = 16;
  const UiRoot& root = *UiRoot::Of(Object());
  const auto& own = *Object().Get<Widget>();
  const auto width = static_cast<float>(own.Width());
  const auto step = static_cast<float>(heightOfHud_->Height());
  const float height =
      static_cast<float>(own.Height()) - (heightOfHud_->Object().IsActive() ? step : 0);
  const float bottom = root.LocalRect().y + own.Wishes().margin.bottom + height / 2;

  float left = -width / 2;
  const bool isAbove = FindTouchable(root, left, left + width, bottom);
  const float last = root.LocalRect().Max().x - kGap - width;
  while (isAbove && left <= last) {
    const SceneObject* hit = FindTouchable(root, left, left + width, bottom + step);
    if (!hit) break;
    left = std::max(left, WidgetBounds(*hit, root.Object()).Max().x) + kGap;
  }
  Place(isAbove, left <= last ? 2 * left + width : 0);
}

void AlertToast::Place(bool isAbove, float aside) {
  if (isAbove != heightOfHud_->Object().IsActive()) heightOfHud_->Object().SetActive(isAbove);
  auto& own = *Object().Get<Widget>();
  LayoutWishes wishes = own.Wishes();
  if (aside == wishes.margin.left) return;
  wishes.margin.left = aside;
  own.SetWishes(wishes);
}

void AlertToast::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("message", message_);
  settings.Require("heightOfHud", heightOfHud_);
}

void AlertToast::OnFrame() {
  KeepOffHud();  // a dialog may have opened or closed
  if (DeviceClock::Now() > expireTime_) Object().Destroy();
}

REGISTER_COMPONENT(AlertToast);

}  // namespace vorn
