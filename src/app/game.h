// The whole game as one object: the client with its packaged assets, its process-wide services
// connected, and the application that runs on it. Whoever makes it gives it a window or a Gpu, if
// he wants pictures, and runs its scene's frames:
//
//   Game game({.data = folder});
//   game.Start();
//   while (!game.WantsToQuit()) game.GetScene().RunFrame();
//   game.End([&] { game.GetScene().RunFrame(); });
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "session/client.h"

namespace vorn {

class StandInActivity;

struct ServerAddress {
  std::string host;
  uint16_t port = 0;
  std::string assetsRoot;
  std::filesystem::path trustStore;  // empty: as the package says
};

struct GameOptions {
  std::filesystem::path data;           // the player's files
  bool offline = false;                 // mocked communication
  bool console = false;                 // the developer's, for a run of his own
  std::optional<ServerAddress> server;  // in the place of the default environment's
  std::string link;                     // by which the game was opened
  FrameClock::Now now = std::chrono::steady_clock::now;
};

class Game : public Client {
 public:
  explicit Game(const GameOptions& options);

  // ---- Before the start ----
  // Has the graphics driver keep its compiled shaders among the player's files, unless the
  // environment names another place. Before the window opens.
  void KeepShaderCache() const;
  StandInActivity& Phone() const { return *phone_; }

  void Start();  // loads the first scene; start-up begins with the next frame

  bool IsAtHome() const;  // the login has ended, the home base is shown and the curtain is gone

  // ---- The end ----
  bool WantsToQuit() const { return wantsToQuit_; }
  Event<> quitWanted;
  // Sends what is queued, which takes some frames, stops the session and saves the device's files.
  void End(const std::function<void()>& runFrame);

 private:
  void UseServer(const ServerAddress& server);
  void ConnectContent();

  StandInActivity* phone_;
  bool wantsToQuit_ = false;
};

}  // namespace vorn
