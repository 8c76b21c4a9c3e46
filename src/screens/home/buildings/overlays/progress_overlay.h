// Floats over a building that has jobs of its own, as the workshop has: it counts down to the end
// of one, turns into a button when that is done, or tells why the building is idle.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "view/anchors/world_tracking_ui.h"

namespace vorn {

class Countdown;
class Label;

enum class ProgressState : uint8_t { DoNotShow, InProgress, Ready, Inactive };

struct JobProgress {
  ProgressState state = ProgressState::DoNotShow;
  std::string text = {};                  // a key; with a time, of a sentence that holds [Time]
  std::optional<DateTime> finishAt = {};  // by the server's clock
};

// Knows the jobs of one kind of building.
class IProgressOverlay {
 public:
  virtual ~IProgressOverlay() = default;
  virtual JobProgress ResolveState() const = 0;
  virtual void OnReadyClicked() = 0;

  // The overlay asks by itself whether the state is still the same. This is for what else it shows.
  Event<> needsRefresh;
};

class ProgressOverlay : public WorldCanvasOverlayUI {
 public:
  // Null without a world view or a template.
  static ProgressOverlay* Create(TileEntity& entity, std::unique_ptr<IProgressOverlay> progress);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnLateFrame() override;
  void Setup();
  void OnReadyClicked();
  void OnAvailableClicked();

  Handle<SceneObject> overlayHolder_, inProgress_, clock_, ready_, inactive_;
  Handle<Countdown> countdown_;
  Handle<Label> inactiveTextLabel_;

  std::unique_ptr<IProgressOverlay> progress_;
  ProgressState shown_ = ProgressState::DoNotShow;
};

}  // namespace vorn
