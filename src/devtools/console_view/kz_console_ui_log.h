// The entries of the log that pass the console's filter. It follows the newest until the developer
// scrolls away from it.
#pragma once

#include <memory>

#include "devtools/console/kz_console.h"
#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"

namespace vorn {

class KzConsoleUI;
class Label;
class QVPooledUITable;
class Sprite;
template <class Item>
class QVTableScalablePopulator;

class KzConsoleUILog : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override { PopulateList(); }
  void OnFrame() override;
  void PopulateList();
  bool DropLostRows();  // whether there were any
  void ScrollToTop();
  void EnableAutoScroll();

  Handle<KzConsole> console_;
  Handle<QVPooledUITable> table_;
  Handle<SceneObject> scrollingOptions_;  // shown while it doesn't follow

  std::shared_ptr<QVTableScalablePopulator<LogEntryReference>> rows_;
  bool autoScrolling_ = true;
  bool isDue_ = false;    // to scroll to the newest again
  float nextDropAt_ = 0;  // by the scene's clock
  Vector2 leftAt_;        // its offset after the last frame; another one is the developer's doing
  Vector2 size_;          // [units] of the view
  // In a window of another width all rows are measured anew, and the table moves by itself.
  int framesToSettle_ = 0;
};

// A row: the time or the count, the channel and the message.
class KzConsoleUILogItem : public Component {
 public:
  void Show(LogEntryReference log, const LogEntry& entry);
  LogEntryReference Log() const { return log_; }
  void ShowSelection();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void LogItemClicked() { console_->Inspect(log_); }

  Handle<KzConsole> console_;
  Handle<KzConsoleUI> ui_;
  LogEntryReference log_;
  Handle<Label> time_, channel_, message_;
  Handle<SceneObject> whenSelected_;
  Handle<Sprite> mark_, tint_;  // of a warning or an error, and of an error
};

}  // namespace vorn
