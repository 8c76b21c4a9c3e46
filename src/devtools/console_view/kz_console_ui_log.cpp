/*
 * Fills a pooled table with the log entries that pass the console's filter, and keeps it at its
 * end while autoScrolling_ holds. News from the logger and the console appends, redraws or
 * rebuilds rows. Scrolling to the end is left to OnFrame: other methods only set isDue_. OnFrame
 * also compares the offset and size it left behind with the present ones, to tell the developer's
 * scrolling from a change of layout. Rows are held as indices into the log's ring, so an entry may
 * be gone by the time its row is filled.
 */
#include "devtools/console_view/kz_console_ui_log.h"

#include <cmath>
#include <utility>

#include "devtools/console/log_entry_texts.h"
#include "devtools/console_view/kz_console_ui.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// The inspector has the rest.
constexpr size_t kMaxLinesShown = 12;
constexpr size_t kMaxBytesShown = 1200;
constexpr size_t kMaxChannelShown = 10;

bool IsAtEnd(const ScrollView& view) {
  constexpr float kSlack = 4;  // [units]
  // With the clip rect's y at -300, content whose y is -303 still counts as the end, and -310 does
  // not.
  return view.ContentBounds().y > view.ClipRect().y - kSlack;
}

}  // namespace

void KzConsoleUILog::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("table", table_);
  settings.Require("scrollingOptions", scrollingOptions_);
  settings.Action("ScrollToTop", this, &KzConsoleUILog::ScrollToTop);
  settings.Action("EnableAutoScroll", this, &KzConsoleUILog::EnableAutoScroll);
}

void KzConsoleUILog::OnCreated() {
  console_ = Object().GetInParents<KzConsole>();
  const auto whileShown = [this](auto& event, auto handler) {
    Listen(event, [this, handler](const auto&... news) {
      // There are no rows before the first PopulateList. News that comes while this is disabled is
      // dropped, as OnEnabled builds the whole list again.
      if (rows_ && IsActiveAndEnabled()) handler(news...);
    });
  };
  table_->View()->contentPivot = Pivot::kBottomLeft;
  KzConsoleLogger& logger = console_->Log();
  whileShown(logger.added, [this](LogEntryReference log, const LogEntry& entry) {
    if (!console_->Shows(entry)) return;
    rows_->Append(log);
    isDue_ = true;
  });
  whileShown(logger.repeated, [this](LogEntryReference log) {
    // A repeat keeps its entry's index, so the list stays as it is and only the cell with that
    // index is written again.
    for (KzConsoleUILogItem* row : table_->Cells<KzConsoleUILogItem>()) {
      const auto entry = row->Log().logIndex == log.logIndex ? log.Value() : std::nullopt;
      if (entry) row->Show(log, *entry);
    }
  });
  whileShown(logger.cleared, [this] { PopulateList(); });
  whileShown(console_->filterChanged, [this] { PopulateList(); });
  whileShown(console_->focusChanged, [this] {
    for (KzConsoleUILogItem* row : table_->Cells<KzConsoleUILogItem>()) row->ShowSelection();
  });
}

void KzConsoleUILog::PopulateList() {
  std::vector<LogEntryReference> shown;
  // Both ends are included: from 500 to 1499 there are 1000 candidates. If the latest index lies
  // below the start, the list is empty.
  for (int64_t index = std::max<int64_t>(Logger::Ring().GetEarliestIndex(), 0);
       index <= console_->Log().Latest().logIndex; ++index) {
    const auto entry = LogEntryReference{index}.Value();
    if (entry && console_->Shows(*entry)) shown.push_back({index});
  }
  rows_ = table_->Populate(std::move(shown), [](CellSlot& slot, const LogEntryReference& log) {
    const std::optional<LogEntry> entry = log.Value();
    if (entry) slot.Take<KzConsoleUILogItem>().Show(log, *entry);  // else it has left the ring
  });
  // A rebuilt list follows the newest again, so a change of filter gives up the place the
  // developer had scrolled to.
  EnableAutoScroll();
}

void KzConsoleUILog::OnFrame() {
  ScrollView& view = *table_->View();
  const Vector2 size = view.ClipRect().Size();
  // A new width makes this frame and the next skip the test of the offset, which would otherwise
  // take the table's own movement for scrolling.
  if (size.x != size_.x) framesToSettle_ = 2;
  if (framesToSettle_ > 0) {
    --framesToSettle_;
  } else if (view.Offset() != leftAt_) {
    // Scrolling away from the end stops the following, and scrolling back to within the slack
    // resumes it.
    autoScrolling_ = IsAtEnd(view);
  }
  // From a height of 600 to 500 this is 100, and the offset moves by as much. It comes after the
  // offset test, and leftAt_ is taken at the end, so the shift isn't mistaken for the developer's.
  const float shorterBy = size_.y - size.y;  // a menu has opened above it
  if (shorterBy != 0) {
    isDue_ = true;
    if (!autoScrolling_) view.SetOffset(view.Offset() + Vector2{0, shorterBy});
  }
  if (scrollingOptions_->IsActive() == autoScrolling_) {
    isDue_ = true;
    scrollingOptions_->SetActive(!autoScrolling_);
  }
  // Its rows may also have become higher, in a narrower window.
  if (autoScrolling_ && SceneClock().Time() >= nextDropAt_) isDue_ |= DropLostRows();
  // The exchange stands first so that the request is used up even while the list doesn't follow.
  if ((std::exchange(isDue_, false) || !IsAtEnd(view)) && autoScrolling_) table_->ScrollToEnd(0);
  size_ = view.ClipRect().Size();
  leftAt_ = view.Offset();
}

// Those whose entries have left the ring. It fills all that show anew, which is too dear for each
// entry that comes, and moves them: so not under the eyes of a developer who has scrolled there.
bool KzConsoleUILog::DropLostRows() {
  constexpr float kPauseSeconds = 1;
  const int64_t earliest = Logger::Ring().GetEarliestIndex();
  const auto& rows = rows_->Items();
  // Indices rise from front to back, so the first row tells whether any is lost. The pause starts
  // only after rows were dropped.
  if (rows.empty() || rows.front().logIndex >= earliest) return false;
  std::vector<LogEntryReference> left(rows.begin(), rows.end());
  std::erase_if(left, [&](LogEntryReference log) { return log.logIndex < earliest; });
  rows_->Replace(std::move(left));
  nextDropAt_ = SceneClock().Time() + kPauseSeconds;
  return true;
}

void KzConsoleUILog::ScrollToTop() {
  autoScrolling_ = false;
  table_->ScrollToBeginning(0);
  // Without this the next frame would see a moved offset, and in a list too short to scroll would
  // find itself at the end and follow again.
  leftAt_ = table_->View()->Offset();
}

void KzConsoleUILog::EnableAutoScroll() {
  // The scroll itself comes in OnFrame. The present offset is noted so that earlier movement can't
  // switch the following off before then.
  autoScrolling_ = isDue_ = true;
  leftAt_ = table_->View()->Offset();
}

REGISTER_COMPONENT(KzConsoleUILog);

void KzConsoleUILogItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("time", time_);
  settings.Require("channel", channel_);
  settings.Require("message", message_);
  settings.Require("whenSelected", whenSelected_);
  settings.Require("mark", mark_);
  settings.Require("tint", tint_);
  settings.Action("LogItemClicked", this, &KzConsoleUILogItem::LogItemClicked);
}

void KzConsoleUILogItem::OnCreated() {
  console_ = Object().GetInParents<KzConsole>();
  ui_ = Object().GetInParents<KzConsoleUI>();
}

// Sets every part anew, both on and off, since a pooled cell may have shown another entry before.
void KzConsoleUILogItem::Show(LogEntryReference log, const LogEntry& entry) {
  log_ = log;
  const Color color = ui_->ColorFor(entry.level);
  time_->SetText(GetTimeOrCount(entry));
  channel_->SetText(std::string(
      StartOf(Trim(KzConsoleLogger::GetChannel(entry)), kMaxChannelShown, /*maxLines=*/1)));
  // The channel is hidden when exactly one is viewed; with none or several it stays.
  channel_->Object().SetActive(console_->ViewingChannels().size() != 1);
  message_->SetText(std::string(StartOf(entry.message.View(), kMaxBytesShown, kMaxLinesShown)));
  message_->SetColor(color);
  // Relies on the order of the levels: a warning gets the mark alone, an error the mark and the
  // tint.
  mark_->Object().SetActive(entry.level >= LogLevel::Warn);
  mark_->SetColor(color);
  tint_->Object().SetActive(entry.level >= LogLevel::Error);
  ShowSelection();
}

void KzConsoleUILogItem::ShowSelection() {
  const auto& focus = console_->Focus();
  whenSelected_->SetActive(focus && focus->log.logIndex == log_.logIndex);
}

REGISTER_COMPONENT(KzConsoleUILogItem);

}  // namespace vorn
