// A column of toasts, the oldest on top, in which new ones push out the old. Scheduled ones don't:
// they wait until another's time is up, so that each can be read. The clock stands while the column
// is hidden, so that no news comes and goes behind a dialog.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class ObjectTemplate;
class Toast;

class ToastStacker : public Component {
 public:
  // Shows one now, until it is pushed out. Both give a root without a Toast one.
  Toast& AddToast(const ObjectTemplate& look);
  // Shows one for a while: `delayFromLast` [s] after the one that was scheduled before it, or in
  // the next frame if only sticky ones are shown. No two come in the same frame.
  Toast& ScheduleToast(const ObjectTemplate& look, float delayFromLast);

  void RemoveAll();  // also those to come

  void SetAmountToShow(int32_t amount) { amountToShow_ = amount; }

  // The shown ones first.
  std::vector<Toast*> GetActiveOrQueuedToasts(const std::function<bool(const Toast&)>& fits) const;

  void Declare(Settings& settings) override;

 private:
  struct Entry {
    Handle<Toast> toast;
    std::optional<double> dueAt;  // to come, or to go once it is shown
  };

  void OnFrame() override;
  Toast& Make(const ObjectTemplate& look);
  void Show(Entry entry);
  bool IsDue(const Entry& entry) const { return entry.dueAt && *entry.dueAt <= now_; }
  bool HasRoomForNext() const;

  int32_t amountToShow_ = 2;  // of the newest; sticky ones stay besides
  float staySeconds_ = 4;     // of a scheduled one, between its fades

  std::vector<Entry> shown_;  // the oldest first
  std::deque<Entry> schedule_;
  double now_ = 0, lastToastTime_ = 0, fadedAt_ = 0;  // [s]
};

}  // namespace vorn
