/*
 * Turns what a set of recorders has gathered into JSON documents and sends each over a connection
 * of its own. Runner passes events and frame times on to its recorders; Documents then joins their
 * summaries with the device's description and the game's data. Write builds all documents first,
 * sends them in parallel and waits for the results. RunnerComponent keeps a Runner in the scene
 * and feeds it each frame.
 */
#include "devtools/performance/performance_runner.h"

#include <future>
#include <thread>

#include "foundation/logging/logger.h"
#include "session/client.h"
#include "session/diagnostics/device_description.h"
#include "system/network/client_stream.h"
#include "system/profiling/hardware.h"

namespace vorn::PerformanceTesting {
namespace {

LogFields CommonFields(const std::string& type, const std::string& event) {
  const DeviceDescription device = DeviceDescription::Read();
  return {{"type", type},
          {"event", event},
          {"deviceName", device.name},
          {"deviceType", device.type},
          {"platform", device.platform},
          {"os", device.os},
          {"graphicsDeviceName", device.graphicsName},
          {"model", device.model},
          {"systemMemorySize", device.memoryMb},
          {"graphicsMemorySize", 0},  // which the graphics driver doesn't tell
          {"processorCount", std::thread::hardware_concurrency()},
          {"processorFrequency", Hardware::ProcessorFrequency()},
          {"processorType", device.processorType}};
}

void AddMember(LogFields& fields, const std::string& name, LogFields value) {
  // If the name is taken, emplace keeps the old value and gives false. So game data with a member
  // "os" throws, as CommonFields has set that already.
  if (!fields.emplace(name, std::move(value)).second) {
    throw std::invalid_argument("A performance report has two members " + name);
  }
}

bool SendDocument(const std::string& host, uint16_t localPort, const std::string& document) {
  constexpr uint16_t kTlsPort = 443;
  try {
    // Only this exact name counts as this machine; any other way to write its address leads to the
    // TLS port.
    const bool isHere = host == "localhost";
    ClientStream stream;
    stream.Connect(host, isHere ? localPort : kTlsPort);
    if (!isHere) stream.StartTls(host);
    stream.Write(document);
    // The document was written without an exception. No answer is read, so this doesn't tell
    // whether the collector accepted it.
    return true;
  } catch (const std::exception& failure) {
    // The failure ends here as a false, so that one lost document doesn't keep Write from counting
    // the others.
    Logger::Error(0, "Failed to upload data", failure.what());
    return false;
  }
}

}  // namespace

void Runner::AddUsualRecorders() {
  Add(std::make_unique<FrameRateRecorder>());
  Add(std::make_unique<BatteryLevelRecorder>(Hardware::BatteryLevel, /*intervalSeconds=*/1));
  Add(std::make_unique<CpuRecorder>(Hardware::ProcessorFrequency));
  Add(std::make_unique<MemoryRecorder>());
}

void Runner::StartEvent(const RecorderEvent& event) {
  for (const auto& recorder : recorders_) recorder->SetActive(event, true);
}

void Runner::StopEvent(const RecorderEvent& event) {
  for (const auto& recorder : recorders_) recorder->SetActive(event, false);
}

void Runner::Update(float frameSeconds) {
  for (const auto& recorder : recorders_) recorder->Collect(frameSeconds);
}

std::vector<std::string> Runner::Documents() const {
  std::vector<std::string> documents;
  for (const auto& recorder : recorders_) {
    // One document for each recorder and event: four recorders that each summarise two events give
    // eight.
    for (const auto& [event, figures] : recorder->Summarise()) {
      LogFields fields = CommonFields(recorder->Type(), event.name);
      // An event without custom data adds nothing here. A name may occur only once among the
      // common fields, the game's data, the event's data and the figures.
      for (const TextFields& data : {gameData, event.customData.value_or(TextFields())}) {
        for (const auto& [name, value] : data) AddMember(fields, name, value);
      }
      for (const auto& figure : figures.items()) AddMember(fields, figure.key(), figure.value());
      documents.push_back(LogFields{{"@perf", fields}}.dump() + "\n");
    }
  }
  return documents;
}

size_t Runner::Write() const {
  const std::string to = host.empty() ? Client::Instance().app.logstashServerHostname : host;
  std::vector<std::future<bool>> sends;
  // Documents runs to its end before the first send, so a name used twice throws with nothing
  // sent.
  for (const std::string& document : Documents()) {
    // The task gets its own copies of the host and the text, so neither has to outlive this loop.
    sends.push_back(std::async(std::launch::async, SendDocument, to, localPort, document));
  }
  size_t sent = 0;
  // Waits for each in turn and adds 1 or 0: three documents with one failure give 2.
  for (auto& send : sends) sent += send.get();
  return sent;
}

Runner& RunnerComponent::Create(TextFields gameData) {
  SceneObject& object = SceneObject::Create("PerformanceTesting");
  object.survivesSceneLoads = true;
  // The runner lives inside the component, so the reference given to the caller ends with that
  // object.
  Runner& runner = object.Add<RunnerComponent>().runner_;
  runner.gameData = std::move(gameData);
  return runner;
}

void RunnerComponent::OnFrame() {
  // The unscaled time keeps the measured rates true when the game's clock is slowed or sped up.
  runner_.Update(SceneClock().UnscaledDeltaTime());
}

}  // namespace vorn::PerformanceTesting
