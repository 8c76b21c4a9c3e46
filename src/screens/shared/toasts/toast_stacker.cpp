/*
 * Shows toasts in a row and queues those that must wait. AddToast shows one immediately, while
 * ScheduleToast makes it inactive and leaves it to OnFrame to show it when it is due and there is
 * room. Times are on the stacker's own clock, now_, which advances with the scene's. An entry's
 * dueAt means its showing while it is in schedule_, and its removal once it is in shown_.
 */
#include "screens/shared/toasts/toast_stacker.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "screens/shared/toasts/toast.h"

namespace vorn {

void ToastStacker::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("amountToShow", amountToShow_);
  settings.Add("staySeconds", staySeconds_);
}

Toast& ToastStacker::Make(const ObjectTemplate& look) {
  return UIUtils::AddChild(Object(), look).GetOrAdd<Toast>();
}

Toast& ToastStacker::AddToast(const ObjectTemplate& look) {
  Toast& toast = Make(look);
  // Has no time of removal, so HasRoomForNext doesn't count it.
  Show({&toast, std::nullopt});
  return toast;
}

Toast& ToastStacker::ScheduleToast(const ObjectTemplate& look, float delayFromLast) {
  const bool showsNews = std::ranges::any_of(
      shown_, [](const Entry& entry) { return entry.toast && !entry.toast->sticky; });
  // While news is shown, the times add up: after one at 10, two with a delay of 3 come at 13 and
  // 16. Otherwise the delay is dropped and the toast is due now.
  lastToastTime_ = showsNews ? lastToastTime_ + delayFromLast : now_;

  Toast& toast = Make(look);
  toast.Object().SetActive(false);
  schedule_.push_back({&toast, lastToastTime_});
  return toast;
}

void ToastStacker::Show(Entry entry) {
  SceneObject& object = entry.toast->Object();
  // Moved behind its siblings, since a scheduled toast may have been made before others that are
  // already shown.
  object.SetSiblingIndex(Object().Children().size() - 1);
  entry.toast->TweenIn();
  shown_.push_back(std::move(entry));

  // The newest amountToShow_ entries are never looked at: of 5 with room for 3, only indices 1 and
  // 0 are. Going backwards keeps the remaining indices valid after an erase. Sticky ones stay, so
  // more than that number can be on show.
  for (auto index = std::ssize(shown_) - amountToShow_ - 1; index >= 0; --index) {
    Toast* older = shown_[index].toast;
    if (older && older->sticky) continue;
    if (older) older->Remove();
    shown_.erase(shown_.begin() + index);
  }
}

void ToastStacker::RemoveAll() {
  for (Toast* toast : GetActiveOrQueuedToasts([](const Toast&) { return true; })) toast->Remove();
  shown_.clear();
  schedule_.clear();
}

bool ToastStacker::HasRoomForNext() const {
  const auto passes = [](const Entry& entry) { return entry.toast && entry.dueAt; };
  // Also waits until the last expired toast has faded, so that the next one doesn't appear over
  // it.
  return now_ >= fadedAt_ && std::ranges::count_if(shown_, passes) < amountToShow_;
}

void ToastStacker::OnFrame() {
  std::erase_if(shown_, [this](const Entry& entry) {
    if (entry.toast && IsDue(entry)) {
      entry.toast->Remove();
      fadedAt_ = now_ + Toast::kFadeSeconds;
    }
    return !entry.toast || IsDue(entry);
  });
  // Only the front is considered, so at most one toast appears in a frame and a later one can't
  // overtake it.
  if (!schedule_.empty() && IsDue(schedule_.front()) && HasRoomForNext()) {
    Toast* next = schedule_.front().toast;
    schedule_.pop_front();
    // The fade-in is added, so that the toast is fully visible for all of staySeconds_.
    if (next) Show({next, now_ + Toast::kFadeSeconds + staySeconds_});
  }
  now_ += SceneClock().DeltaTime();
}

std::vector<Toast*> ToastStacker::GetActiveOrQueuedToasts(
    const std::function<bool(const Toast&)>& fits) const {
  std::vector<Toast*> found;
  const auto consider = [&](const Entry& entry) {
    if (entry.toast && fits(*entry.toast)) found.push_back(entry.toast);
  };
  std::ranges::for_each(shown_, consider);
  std::ranges::for_each(schedule_, consider);
  return found;
}

REGISTER_COMPONENT(ToastStacker);

}  // namespace vorn
