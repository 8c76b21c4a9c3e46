/*
 * Pipes what a camera draws, as raw RGB frames, into the standard input of a spawned encoder
 * process, and times captions by frame number. Enabling fixes the picture's size and the file's
 * name, starts the encoder and subscribes to the camera, whose drawings then go through
 * WriteFrame. Disabling closes the socket, which tells the encoder that the video is over, and
 * writes the captions a second time as JSON. The open caption file marks a started recording for
 * AddSubtitle and OnDisabled.
 */
#include "devtools/capture/camera_recorder.h"

#include <fmt/chrono.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"

namespace vorn {
namespace {

constexpr int32_t kVideoFps = 30;
constexpr std::string_view kVideoEnding = ".mkv";

// Gives its standard input: a socket, since writing to one that is closed need raise no signal.
FileDescriptor StartEncoder(std::vector<std::string> arguments) {
  int ends[2];
  // Both ends close on exec, so the encoder keeps only the copy made on its standard input. If it
  // also held our end, it would never see its input finish.
  if (::socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return {};
  FileDescriptor ours(ends[0]);
  // Our copy of the encoder's end closes on return; were it kept, sending after the encoder's exit
  // would block instead of failing.
  const FileDescriptor its(ends[1]);

  std::vector<char*> pointers;
  for (std::string& argument : arguments) pointers.push_back(argument.data());
  pointers.push_back(nullptr);
  posix_spawn_file_actions_t files;
  ::posix_spawn_file_actions_init(&files);
  ::posix_spawn_file_actions_adddup2(&files, its.Get(), STDIN_FILENO);
  pid_t process = 0;
  const int error = ::posix_spawn(&process, pointers[0], &files, nullptr, pointers.data(), environ);
  ::posix_spawn_file_actions_destroy(&files);
  if (error != 0) return {};
  // Waiting reaps the process, which would otherwise stay behind as a zombie; its own thread keeps
  // the caller from blocking on it.
  std::thread([process] { ::waitpid(process, nullptr, 0); }).detach();  // it finishes by itself
  return ours;
}

bool SendAll(const FileDescriptor& socket, const uint8_t* bytes, size_t count) {
  while (count > 0) {
    // One send may take only part of the bytes, so the loop moves on by what was taken.
    const ssize_t sent = ::send(socket.Get(), bytes, count, MSG_NOSIGNAL);
    if (sent < 0 && errno == EINTR) continue;
    if (sent < 0) return false;
    bytes += sent;
    count -= sent;
  }
  return true;
}

}  // namespace

void CameraRecorder::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("recordingName", recordingName);
}

void CameraRecorder::OnEnabled() {
  Camera* camera = Object().Get<Camera>();
  if (!camera || !std::filesystem::exists(encoder)) return;
  if (recordingName.empty()) {
    const std::time_t now = DateTimeToUnixMs(DeviceClock::Now()) / 1000;
    recordingName = fmt::format("recording-{:%Y%m%d-%H%M%S}{}", fmt::localtime(now), kVideoEnding);
  }
  area_ = camera->PixelRect();
  // An absolute path can't be taken for an option.
  toEncoder_ = StartEncoder({encoder,
                             "-nostdin",
                             "-f",
                             "rawvideo",
                             "-an",
                             "-pixel_format",
                             "rgb24",
                             "-video_size",
                             fmt::format("{:.0f}x{:.0f}", area_.width, area_.height),
                             "-framerate",
                             std::to_string(kVideoFps),
                             "-i",
                             "-",
                             "-vf",
                             "vflip",
                             "-vcodec",
                             "h264",
                             "-preset",
                             "ultrafast",
                             std::filesystem::absolute(recordingName)});
  // The caption file stays closed here, so AddSubtitle and OnDisabled do nothing for a recording
  // that never started.
  if (!toEncoder_) return;
  captions_.open(Beside(".vtt"));
  captions_ << "WEBVTT\n\n";
  captionsByTime_.clear();
  frame_ = 0;
  onDrawn_ = camera->afterDrawing.Subscribe([this, camera] { WriteFrame(*camera); });
}

// A frame of another size is left out, since it would shift all that follow.
void CameraRecorder::WriteFrame(const Camera& camera) {
  if (!toEncoder_ || camera.PixelRect() != area_) return;
  Drawing& drawing = Service<Drawing>();
  const Image image = (camera.target ? drawing.ReadBack(*camera.target) : drawing.ReadScreen())
                          .As(PixelFormat::kRgb);
  const auto left = static_cast<int>(area_.x), bottom = static_cast<int>(area_.y);
  // Rows go out from the bottom one up, and the encoder's vflip filter turns the picture upright.
  // The stream has no marks between frames, so each must have exactly width x height x 3 bytes:
  // 921,600 for 640 by 480.
  for (int row = 0; row < area_.height; ++row) {
    if (SendAll(toEncoder_, image.PixelBytes(left, bottom + row),
                3 * static_cast<size_t>(area_.width))) {
      continue;
    }
    // With the socket closed, later frames return at the top, so the warning comes once and the
    // count stands still.
    toEncoder_ = {};
    Logger::WarnCh(LogChannels::ScreenRecording, "The video breaks off at frame", frame_);
    return;
  }
  ++frame_;
}

void CameraRecorder::OnDisabled() {
  if (!captions_.is_open()) return;
  onDrawn_.Reset();
  toEncoder_ = {};
  captions_.close();
  std::ofstream(Beside(".json")) << nlohmann::json(captionsByTime_);
}

void CameraRecorder::AddSubtitle(int32_t startFrame, int32_t endFrame, const std::string& text) {
  if (!captions_.is_open()) return;
  captions_ << FormatFrameTime(startFrame) << " --> " << FormatFrameTime(endFrame) << "\n"
            << text << "\n\n";
  // The key is the start in seconds, "1.500" for frame 45. A later caption with the same start
  // replaces the earlier one here, while the .vtt file keeps both.
  captionsByTime_[fmt::format("{:.3f}", static_cast<float>(startFrame) / kVideoFps)] = text;
}

std::string CameraRecorder::FormatFrameTime(int32_t frame) {
  // Widened before multiplying, since 32 bits would overflow from frame 2,147,484 on. Frame 45
  // gives 1500 ms.
  const int64_t ms = int64_t{frame} * 1000 / kVideoFps;
  return fmt::format("{:02}:{:02}:{:02}.{:03}", ms / 3'600'000, ms / 60'000 % 60, ms / 1000 % 60,
                     ms % 1000);
}

std::string CameraRecorder::Beside(std::string_view ending) const {
  // Only the video's own ending is cut: "a.mkv" becomes "a.vtt", but "a.avi" becomes "a.avi.vtt".
  const size_t cut = recordingName.ends_with(kVideoEnding) ? kVideoEnding.size() : 0;
  return recordingName.substr(0, recordingName.size() - cut).append(ending);
}

REGISTER_COMPONENT(CameraRecorder);

}  // namespace vorn
