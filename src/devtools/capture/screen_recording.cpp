/*
 * Records by adding a CameraRecorder to the world camera's object, and stops by destroying it. One
 * shared Recording holds the handle to it, the path of the last video and the last failure, and
 * the queries answer from these. Start needs the encoder, a shown world and no running recording;
 * preview and discarding need a finished one whose file still exists.
 */
#include "devtools/capture/screen_recording.h"

#include <fmt/chrono.h>

#include <filesystem>

#include "devtools/capture/camera_recorder.h"
#include "engine/drawing/cameras/camera.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "session/client.h"
#include "view/world/world_view.h"

namespace vorn::ScreenRecording {
namespace {

constexpr char kEncoder[] = "/usr/bin/ffmpeg";

struct Recording {
  Handle<CameraRecorder> recorder;
  std::filesystem::path file;  // of the last one
  std::string error;
};

Recording& Last() {
  return Service<Recording>();
}

void Fail(const std::string& why) {
  // It stays until the next failure replaces it; a later success doesn't clear it.
  Last().error = why;
  Logger::WarnCh(LogChannels::ScreenRecording, why);
}

Camera* WorldCamera() {
  return WorldView::Current() ? WorldView::Current()->EngineCamera() : nullptr;
}

}  // namespace

bool HasEncoder() {
  return std::filesystem::exists(kEncoder);
}

bool IsPossible() {
  return HasEncoder() && WorldCamera() && !IsRunning();
}

bool IsRunning() {
  return Last().recorder && Last().recorder->IsActiveAndEnabled();
}

bool HasRecording() {
  return !IsRunning() && !Last().file.empty() && std::filesystem::exists(Last().file);
}

std::string LastError() {
  return Last().error.empty() ? "none" : Last().error;
}

void Start() {
  if (!HasEncoder()) return Fail(std::string("There is no encoder at ") + kEncoder);
  if (IsRunning()) return Fail("It records already");
  if (!WorldCamera()) return Fail("No world is shown");
  const std::time_t now = DateTimeToUnixMs(DeviceClock::Now()) / 1000;
  const std::string name = fmt::format("recording-{:%Y%m%d-%H%M%S}.mkv", fmt::localtime(now));
  Last().file = Client::Instance().machine.persistentData.PathOf(name);
  // Both fields must be set by the time the recorder is enabled, as it starts the encoder then.
  Last().recorder = &WorldCamera()->Object().Add<CameraRecorder>([](CameraRecorder& recorder) {
    recorder.encoder = kEncoder;
    recorder.recordingName = Last().file.string();
  });
  Logger::InfoCh(LogChannels::ScreenRecording, "Recording to", Last().file.string());
}

void Stop() {
  if (!IsRunning()) return Fail("Nothing is recorded");
  // The count belongs to the recorder, so it is read before that is destroyed.
  Logger::InfoCh(LogChannels::ScreenRecording, "Frames recorded:", Last().recorder->GetFrame());
  Last().recorder->DestroyNow();
}

void ShowPreview() {
  if (!HasRecording()) return Fail("There is no recording");
  Client::Instance().urlOpener.Open("file://" + Last().file.string());
}

void Discard() {
  if (!HasRecording()) return Fail("There is no recording");
  for (const char* ending : {".mkv", ".vtt", ".json"}) {
    // This changes the stored path itself, which ends as the removed .json, so HasRecording is
    // false afterwards. A file that doesn't exist is no error for remove.
    std::filesystem::remove(Last().file.replace_extension(ending));
  }
}

}  // namespace vorn::ScreenRecording
