// What the stand-ins for outside services share: a file among the player's, answers that come on a
// later frame, and faults on order. Each is a service of the scene, and opens no connection.
//
//   Service<StandInPush>().faults.silent = true;   // in a test
//   PushService* push = IfLocal<StandInPush>();    // in the game
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "engine/scene/scene.h"
#include "system/files/folder.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class StandIn {
 public:
  static bool IsLocalEnvironment();

  struct Faults {
    int32_t failures = 0;    // of the next requests
    float delaySeconds = 0;  // of each answer, in real time
    bool silent = false;     // requests made meanwhile are never answered
  } faults;

  std::filesystem::path File() const { return folder_.PathOf(fileName_); }

 protected:
  explicit StandIn(std::string fileName);  // in the folder "stand_ins"; it writes nothing yet
  ~StandIn() = default;

  // On the next frame at the earliest, and not once the stand-in has ended.
  void Answer(std::function<void(bool succeeded)> answer);
  bool TakeFailure();  // for a request that has no answer: whether it is to fail

  // ---- Its file is one JSON object, or else a JSON text on each line ----
  // Empty if there is none or it is damaged, and then set aside. Its members may be of any type.
  nlohmann::json Load() const;
  // Both log what the system refuses, and then give false.
  bool Save(const nlohmann::json& state);
  bool Append(const std::string& lines);
  static std::string Line(const nlohmann::json& record);

  static std::string RandomId();
  // That member of the object, which is made by chance and saved when it is first asked for.
  std::string LastingId(const std::string& member);
  static std::string TextOf(const nlohmann::json& object, const std::string& member);  // or empty

 private:
  Folder folder_;
  const std::string fileName_;
  RoutineOwner routines_;
};

// Stand-ins serve the local environment only. Elsewhere the service is absent.
template <class Kind>
Kind* IfLocal() {
  return StandIn::IsLocalEnvironment() ? &Service<Kind>() : nullptr;
}

}  // namespace vorn
