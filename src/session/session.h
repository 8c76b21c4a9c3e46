// One session of play, from its login to the next restart, as a scene object that outlasts scene
// loads. It owns the online state and drives it; upper layers hang on it what they keep that long.
#pragma once

#include <memory>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"
#include "net/online_state.h"
#include "session/actions/action_sequence.h"
#include "session/callback_queues.h"
#include "session/context/session_client_context.h"
#include "session/session_ports.h"

namespace vorn {

class CMSDownloader;
class PlayerSounds;
class TileWorld;

class Session : public Component {
 public:
  // Without a profile, and not connected. Throws until the frame has ended in which the last one
  // was destroyed.
  static Session& Begin();
  static Session* Find();      // null if there is none
  static Session& Instance();  // throws std::logic_error if there is none
  static bool HasProfile() { return Find() && Find()->Online().HasProfile(); }

  Session();
  ~Session() override;

  OnlineState& Online() const { return *online_; }
  SessionCallbackQueues& Queues() { return queues_; }
  SessionClientContext& Context() { return *context_; }
  BaseActionsRunner& Actions() { return actions_; }
  PlayerSounds& Sounds() const { return *sounds_; }
  SessionPorts ports;

  // ---- What upper layers keep: one of a type, until the session ends, the last one first.
  // Components are added to its Object() instead ----
  template <class T, class... Args>
  T& Keep(Args&&... args) {
    const auto kept = std::make_shared<T>(std::forward<Args>(args)...);
    kept_.emplace_back(typeid(T), kept);
    return *kept;
  }
  template <class T>
  T* Get() const {  // null if none is kept
    return static_cast<T*>(FindKept(typeid(T)));
  }
  using Component::Listen;  // for as long as the session lasts

  // Runs the actions that mark the tutorial as finished, if the config has them.
  void SkipTutorial();

  // ---- Its life ----
  Event<> updating;  // every frame until it is stopped, before the context is looked at
  void Pause();
  void Resume() { online_->Resume(); }
  // For good: the connection, the downloads and the routines that run on it.
  void Stop();
  bool IsStopped() const { return online_->IsStopped(); }
  Event<> stopping;  // the last moment to tell the server something
  Event<> saving;    // at a pause and at the stop, if there is a player
  Event<> stopped;
  // Stops it. Find() gives null at once; what it owns goes at the frame's end.
  void Destroy();

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnFixedStep() override { online_->FixedUpdate(); }
  void OnDestroyed() override { Stop(); }
  void* FindKept(std::type_index type) const;

  std::unique_ptr<OnlineState> online_;
  std::unique_ptr<CMSDownloader> downloader_;
  std::unique_ptr<PlayerSounds> sounds_;
  Subscription loads_;
  SessionCallbackQueues queues_{*this};
  BaseActionsRunner actions_;
  std::unique_ptr<SessionClientContext> context_;
  std::vector<std::pair<std::type_index, std::shared_ptr<void>>> kept_;
};

// ---- Short for the session's. The first two throw without a session, User() without a player ----
inline OnlineState& Online() {
  return Session::Instance().Online();
}
inline UserProfile& User() {
  return Online().User();
}
const GameData& Data();     // the game config, at any time
TileWorld* PrimaryWorld();  // the one on the screen; null for none

}  // namespace vorn
