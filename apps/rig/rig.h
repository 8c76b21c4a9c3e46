// The whole game and its gateway in one object, for tests and tools. Both go by one driven clock,
// with seeded chance. Frames run as fast as they can but wait for workers and sockets, so that the
// same steps give the same game twice. One at a time; main thread only.
//
//   Rig rig;
//   rig.RunUntilHome();
//   rig.gateway.Stop();
//   rig.RunUntil([] { return RootUI::Instance().HasDialog(); });
//   rig.SavePicture("offline.png");
#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/game.h"
#include "engine/drawing/textures/image.h"
#include "foundation/time/driven_device_clock.h"
#include "gateway/testing/in_process_gateway.h"
#include "rig/rig_log.h"
#include "system/threads/thread_pool.h"

namespace vorn {

struct RigOptions {
  std::filesystem::path data;  // the player's files, with the gateway's below; empty: a temporary
  std::filesystem::path resources;  // the gateway's databases; empty: those of the program
  bool consented = true;            // the player has accepted the terms before
  bool offline = false;             // mocked play; the gateway only serves the downloads
  bool console = false;             // the developer's
  bool asksForEmail = false;        // at the first start
  bool tutorial = false;            // it leads a new player
  bool newsRead = true;             // no story pops up
  std::string language = "en";      // of a new device
  std::string link;                 // by which each start opens the game
  bool draws = true;                // without it no GL is needed, and pictures are black
  int width = 1280;                 // [pixels]
  int height = 720;
  uint32_t seed = 1;
  // Called for each start of the program, before its first frame.
  std::function<void(Game&)> setUp;
  // Runs the scene's next frame, for who measures it.
  std::function<void(Scene&)> runFrame = &Scene::RunFrame;
};

class Rig {
 public:
  static constexpr float kPatienceSeconds = 30;  // of the driven clock

  explicit Rig(RigOptions options = {});  // starts both, and runs no frame yet
  ~Rig();

  // ---- The program. In a new data folder it speaks English ----
  Game& Program() { return game_.value(); }
  bool IsRunning() const { return game_.has_value(); }  // it may have quit by itself
  void EndProgram();                                    // as by closing its window
  void KillProgram();                                   // it saves and sends nothing more
  void StartProgram();                                  // again, on the same data
  void ReplaceDevice();                                 // again, on none but the gateway's
  std::string OpenedAddresses();  // all that it has handed to a browser, one on a line

  // ---- Time; 30 frames are a second. Once the program has ended, only the clock moves ----
  void RunFrames(int frames = 1);
  void RunSeconds(float seconds);
  // Asks before each frame. False when the time is up.
  bool RunUntil(const std::function<bool()>& holds, float maxSeconds = kPatienceSeconds);
  bool RunUntilHome();  // the home base is shown and the curtain is gone
  // Passes within one frame, for game and gateway alike. What is queued is sent first.
  void Skip(TimeSpan span);
  void Pause(TimeSpan span);  // its window is minimised for that long

  // ---- The screen, drawn for the purpose ----
  Image Picture();
  void SavePicture(const std::filesystem::path& png);

  // ---- The player at both ends ----
  bool Flush();  // runs until the gateway has confirmed all that is queued; false if it doesn't
  // After a Flush: a line for each field in which its player isn't the client's.
  std::string DifferencesFromGateway();

 private:
  std::vector<std::filesystem::path> PlayersFiles() const;  // what lies in the data folder
  void RunFrame();
  std::array<ThreadPool*, 3> Workers();  // those that the game waits for

  const RigOptions options_;
  TemporaryFolder temporary_;
  const Folder data_;
  std::chrono::steady_clock::time_point now_;
  DrivenDeviceClock deviceClock_;

 public:
  RigLog log;
  // Stop() and Start(); through -> its faults, those of Content(), and Publish.
  InProcessGateway gateway;

 private:
  std::optional<Game> game_;
};

}  // namespace vorn
