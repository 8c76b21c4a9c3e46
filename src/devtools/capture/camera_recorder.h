// While it is enabled, pipes what the camera on its object draws to a video encoder, and writes
// captions beside the video. Without the encoder it stays idle.
#pragma once

#include <cstdint>
#include <fstream>
#include <map>
#include <string>

#include "engine/scene/component.h"
#include "foundation/math/rect.h"
#include "system/files/file_descriptor.h"

namespace vorn {

class Camera;

class CameraRecorder : public Component {
 public:
  std::string recordingName;  // left empty: "recording-" and the time
  std::string encoder = "/usr/local/bin/ffmpeg";

  int32_t GetFrame() const { return frame_; }  // how many it has written
  void AddSubtitle(int32_t startFrame, int32_t endFrame, const std::string& text);
  static std::string FormatFrameTime(int32_t frame);  // "00:00:01.500"

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void WriteFrame(const Camera& camera);
  std::string Beside(std::string_view ending) const;

  FileDescriptor toEncoder_;
  Rect area_;  // [pixels] as the encoder was told
  std::ofstream captions_;
  std::map<std::string, std::string> captionsByTime_;
  int32_t frame_ = 0;
  Subscription onDrawn_;
};

}  // namespace vorn
