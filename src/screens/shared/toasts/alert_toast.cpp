/*
 * Shows one message over the root UI and keeps it clear of whatever can be touched. AddToRootUI
 * removes the last toast, then fills and places the new one; after that OnFrame places it anew in
 * each frame until its time is up. KeepOffHud chooses the edge, FindRoom probes for a free stretch
 * there and Place applies the result. Whether heightOfPurses_ is active also tells at which edge
 * the toast stands now.
 */
#include "screens/shared/toasts/alert_toast.h"

#include <algorithm>
#include <chrono>
#include <cmath>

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
  // Runs one step too far and caps the point, so that the right end is probed too: from 0 to 100
  // it tries 0, 40, 80 and 100.
  for (float x = left; x < right + kStep; x += kStep) {
    const Vector2 point{std::min(x, right), y};
    const SceneObject* hit = Service<TouchRouter>().Raycast(root.ToScreen(point, root.Object()));
    const Panel* panel = hit ? hit->GetInParents<Panel>() : nullptr;
    // A hit on a panel of negative depth, or on none, counts as free, and the search goes on.
    if (panel && panel->Depth() >= 0) return hit;
  }
  return nullptr;
}

}  // namespace

AlertToast* AlertToast::AddToRootUI(std::string messageText, float seconds) {
  // Comes before loading, so the old message goes even if there is no template for the new one.
  RemoveFromRootUI();
  auto* toast =
      RootUI::AddPrefab<AlertToast>(Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().alertToast(); }));
  if (!toast) return nullptr;
  // Logged first, as the next line moves the text away.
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
  // Hidden at once, whenever the destruction itself takes effect.
  last->Object().SetActive(false);
  last->Object().Destroy();
}

// It stands at the screen's bottom, or below the purses: where it covers no button and no list. A
// dialog covers all of these.
void AlertToast::KeepOffHud() {
  if (RootUI::Instance().GetCurrentDialog()) return Place(/*isAtTop=*/false, 0);
  // The bottom is tried first. If neither edge has room, the toast stands in the middle below the
  // purses and covers something.
  for (const bool isAtTop : {false, true}) {
    if (const auto aside = FindRoom(isAtTop)) return Place(isAtTop, *aside);
  }
  Place(/*isAtTop=*/true, 0);
}

// The nearest to the middle.
std::optional<float> AlertToast::FindRoom(bool isAtTop) const {
  constexpr float kGap = 16;
  const UiRoot& root = *UiRoot::Of(Object());
  const auto& own = *Object().Get<Widget>();
  const auto width = static_cast<float>(own.Width());
  const auto step = static_cast<float>(heightOfPurses_->Height());
  // The message's height alone, whichever edge it is at now. With a spacer of 50, a toast 150 high
  // at the top and one 100 high at the bottom both give 100.
  const float height =
      static_cast<float>(own.Height()) - (heightOfPurses_->Object().IsActive() ? step : 0);
  const Insets& margin = own.Wishes().margin;
  const Rect screen = root.LocalRect();
  // The height of the message's middle line, along which FindTouchable probes. Y grows upwards
  // from screen.y, the lower edge.
  const float y = isAtTop ? screen.Max().y - margin.top - step - height / 2
                          : screen.y + margin.bottom + height / 2;
  const float half = width / 2 + kGap;
  std::optional<float> nearest;
  for (const bool isRight : {true, false}) {
    // Both directions are held against the right edge, which needs a screen rectangle centred on x
    // = 0.
    for (float middle = 0; std::abs(middle) + half <= screen.Max().x;) {
      const SceneObject* hit = FindTouchable(root, middle - half, middle + half, y);
      if (!hit) {
        if (!nearest || std::abs(middle) < std::abs(*nearest)) nearest = middle;
        break;
      }
      const Rect taken = WidgetBounds(*hit, root.Object());
      // Jumps just past the object that was hit. With a half of 116 and a button from -40 to 60,
      // the right side tries 177 and the left -157, and the left wins as the nearer if both are
      // free. The extra unit makes each round advance, so the loop ends whatever the bounds are.
      middle = isRight ? std::max(middle, taken.Max().x + half) + 1
                       : std::min(middle, taken.x - half) - 1;
    }
  }
  return nearest;
}

void AlertToast::Place(bool isAtTop, float aside) {
  if (isAtTop != heightOfPurses_->Object().IsActive()) heightOfPurses_->Object().SetActive(isAtTop);
  auto& own = *Object().Get<Widget>();
  LayoutWishes wishes = own.Wishes();
  const auto place = isAtTop ? vorn::Place::kTop : vorn::Place::kBottom;
  // Called in each frame, so the wishes are set only when something changes. A centred widget
  // moves by half its left margin, hence the doubling: 40 units aside take a margin of 80.
  if (place == wishes.place && 2 * aside == wishes.margin.left) return;
  wishes.place = place;
  wishes.margin.left = 2 * aside;
  own.SetWishes(wishes);
}

void AlertToast::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("message", message_);
  settings.Require("heightOfPurses", heightOfPurses_);
}

void AlertToast::OnFrame() {
  KeepOffHud();  // a dialog may have opened or closed
  if (DeviceClock::Now() > expireTime_) Object().Destroy();
}

REGISTER_COMPONENT(AlertToast);

}  // namespace vorn
