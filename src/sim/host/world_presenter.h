// The screens, cameras and journeys between scenes that a world's session asks for. The session
// decides what comes when; as it stands this shows nothing and makes nobody wait.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/tile_task.h"

namespace vorn {

class TileEntity;
class TileWorld;

// The screen that introduces the two sides of a battle.
struct VersusScreen {
  bool finished = false;  // its animation
  bool skipped = false;
  float secondsShown = 0;
  float minimumDisplayTime = 0;  // [s]
};

// The camera jumps to a target and changes its height. A zoom of 0 is its lowest, 1 its highest.
struct CameraIntro {
  Vector2 target;  // [tiles]
  float startZoom = 0;
  float endZoom = 0;
  float seconds = 0;
  std::optional<float> lowestHeight = {};  // in place of the camera's own
};

class WorldPresenter {
 public:
  virtual ~WorldPresenter() = default;

  // Runs a routine beside the others, frame by frame, for as long as the world is shown.
  virtual void StartRoutine(TickRoutine routine) {
    while (!routine.Step(1)) {
    }
  }

  // ---- Before a battle ----
  virtual void RemoveChatSideBar() {}
  virtual void StopMusic() {}
  virtual void ShowVersusScreen(TileWorld&) {}
  virtual std::optional<VersusScreen> GetVersusScreen() const { return {}; }  // none: it is gone
  virtual void FadeOutVersusScreen() {}
  // Tells that an interrupted battle goes on, or starts over.
  virtual void ShowResumeDialog(TileWorld&) {}
  virtual bool IsResumeDialogOpen() const { return false; }

  // ---- The camera ----
  // Adds the component that records the camera's moves among the inputs of a battle.
  virtual void AttachCameraTracker(TileWorld&) {}
  virtual void PlayCameraIntro(const CameraIntro&) {}
  // Starts at that offset [tiles] from the castle, 0.8 of the way down from its highest point, and
  // circles it. `raisedBy` is added to its lowest height for that.
  virtual void PlayBaseIntro(const TileEntity& /*castle*/, Vector2 /*offset*/, float /*raisedBy*/) {
  }
  virtual void ZoomCamera(float /*zoom*/, float /*seconds*/) {}  // as in CameraIntro
  virtual void PlaceCamera(Vector2 /*target*/, float /*height*/) {}

  // ---- At home ----
  virtual void LoadHomeHud() {}  // hidden
  // It fades in or out. False when there is none.
  virtual bool SetHomeHudVisible(bool /*visible*/) { return false; }
  virtual void ShowLanguageTabIfChanged() {}  // once after each change of the language
  virtual bool HasDialog() const { return false; }
  // False when the player leaves for a battle in which he defends.
  virtual bool ShuttleShouldDepart() const { return true; }
  // How many troops the device can show strolling about a base, also a visited one.
  virtual int32_t MaxCanvasTroops() const { return 0; }
  // What it takes to show one more there, with its core if any. `done` is called also on a failure.
  virtual void LoadCanvasTroop(const config::TroopTemplate&, const config::PowerCoreTemplate*,
                               std::function<void()> done) {
    done();
  }

  // ---- Replays and visits ----
  virtual void ShowReplayHud(TileWorld&) {}
  virtual void ShowVisitHud(TileWorld&) {}
  // With the microphone, if the device can; a recording under way is discarded.
  virtual void StartScreenRecording() {}
  virtual void StopScreenRecording() {}  // and shows its preview, if one was running

  // ---- After a battle ----
  virtual void ShowPostBattleScreen(TileWorld&) {}
  virtual void GoToHomeOrLastAttack() {}
  virtual void GoToBattleSelectScreen(bool /*ofCampaign*/) {}
  virtual void GoToRaidScreen() {}
};

}  // namespace vorn
