// Runs the recorders of a scripted performance run, and sends what they have found to a log
// collector: one JSON document for each bucket. The game has no such run yet.
//
//   Runner& runner = RunnerComponent::Create({{"build", "17"}});
//   runner.AddUsualRecorders();
//   runner.StartEvent({"battle"});  ...  runner.StopEvent({"battle"});
//   runner.Write();
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "devtools/performance/recorders.h"
#include "engine/scene/component.h"

namespace vorn::PerformanceTesting {

class Runner {
 public:
  std::string host;           // left empty: the app config's log collector
  uint16_t localPort = 9999;  // of a collector on this machine; any other has TLS, on 443
  TextFields gameData;        // goes into every document

  void Add(std::unique_ptr<IRecorder> recorder) { recorders_.push_back(std::move(recorder)); }
  void AddUsualRecorders();  // frame rate, battery, processor, memory

  void StartEvent(const RecorderEvent& event);
  void StopEvent(const RecorderEvent& event);
  void Update(float frameSeconds);

  // Each is a line. Throws std::invalid_argument if data has the name of another member.
  std::vector<std::string> Documents() const;
  // Blocks until each has been sent or has failed, which is logged. Gives how many were sent. The
  // buckets stay as they are.
  size_t Write() const;

 private:
  std::vector<std::unique_ptr<IRecorder>> recorders_;
};

// Updates a runner every frame, for as long as the scene lasts.
class RunnerComponent : public Component {
 public:
  static Runner& Create(TextFields gameData);

 private:
  void OnFrame() override;

  Runner runner_;
};

}  // namespace vorn::PerformanceTesting
