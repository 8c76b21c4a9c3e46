// The loading curtain. Whoever must hide work from the player holds a lock on it; it goes in the
// first late frame in which none is held. There is one at a time, whatever type is asked for.
//
//   const Transition::Lock lock = Transition::Show(TransitionType::Default);
//   co_await Transition::WaitUntilFadedIn();
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "net/online_ports.h"

namespace vorn {

class ClipPlayer;
class FactionSpecificComponent;
class Label;
class ProgressBar;

enum class TransitionType { Default, Vorn, QuickLoad, Battle, UiScene, Black };
enum class TransitionState { FadedOut, FadingIn, FadedIn, FadingOut };
std::string_view Name(TransitionType type);
std::string_view Name(TransitionState state);

class Transition : public Component {
 public:
  // Keeps its curtain down until it is released or ends. It may outlive the curtain.
  class [[nodiscard]] Lock : public CurtainLock {
   public:
    Lock() = default;
    Lock(Lock&& other) noexcept { *this = std::move(other); }
    Lock& operator=(Lock&& other) noexcept;
    ~Lock() override { Release(); }

    void Release();  // does nothing the second time
    // Gives it up without releasing it: the curtain stays until ReleaseAllLocks.
    void Abandon() { curtain_ = nullptr; }
    Transition* Curtain() const { return curtain_; }  // null once it is released or gone

   private:
    friend Transition;
    Handle<Transition> curtain_;
    int32_t id_ = 0;
  };

  static Lock Show(TransitionType type) { return TryShow(type).Retain(); }
  static Transition& TryShow(TransitionType type);  // the one that is there, unless it is leaving
  // After a second, until ReleaseAllLocks. Nobody needs it yet.
  static void DelayTransition(TransitionType type);
  Lock Retain();

  // ---- The present curtain ----
  static Transition* Find();
  static TransitionState State();
  static bool Transitioning() { return State() != TransitionState::FadedOut; }
  static FrameRoutine WaitUntilFadedIn();

  static void SetText(const std::string& text);
  static void SetProgress(float ratio);  // a negative one hides it
  static std::string Text();             // both for who covers the curtain
  static float Progress();
  void SetFaction(const config::FactionConfig* faction);  // of the opponent that is looked for

  // When its last lock is released; at once if it has none.
  static void WhenReleased(std::function<void()> action);
  // Neither runs what waits for the release.
  static void ReleaseAllLocks();
  static void ReleaseInstantly();  // without the fade; nobody needs it yet

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnLateFrame() override;
  void Release(int32_t lock);
  void Out();
  void OnPrivacyClicked();
  void OnFadedIn();  // the clips call these
  void OnFadedOut();
  void ShowProgress(float ratio);
  const char* IsShared() const { return Find() == this ? "True" : "False"; }

  Handle<ClipPlayer> fading_;  // its default clip is the fade-in
  std::string fadeOutClip_;
  Handle<Label> mainLabel_, progressLabel_, scanningLabel_;
  Handle<ProgressBar> progress_;
  std::vector<Handle<FactionSpecificComponent>> factionVisuals_;

  TransitionState state_ = TransitionState::FadingIn;
  std::set<int32_t> locks_;
  int32_t lastLock_ = 0;
  std::deque<std::function<void()>> onReleaseActions_;
  float ratio_ = -1;
  int32_t lastPercent_ = -1;
  std::string lastText_;
};

}  // namespace vorn
