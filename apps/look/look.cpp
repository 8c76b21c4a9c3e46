/*
 * Turns a request into a PNG or a running window. Look() chooses between a window, a strip of one
 * template and a sheet of a world. For a template, Subject puts the instance into the scene, finds
 * its clip and adds a studio where there is no camera; a strip then frames all poses once and
 * draws them one by one. The client must exist before a Subject is made, since the constructor
 * asks the services for assets.
 */
#include "look/look.h"

#include <fmt/format.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "content/loading/unpacked_asset_source.h"
#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/drawing/screen.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/templates/object_template.h"
#include "engine/window/window.h"
#include "error_watch.h"
#include "look/interface.h"
#include "look/sheet.h"
#include "look/studio.h"
#include "session/stepped_client.h"
#include "system/files/temporary_folder.h"
#include "ui/connect_ui.h"
#include "view/buildings/level_model.h"

namespace vorn {
namespace {

constexpr std::pair kScreenSize{1280, 720}, kModelSize{720, 720}, kStripFrameSize{320, 400};

// The template's instance, in a studio if it has no camera.
class Subject {
 public:
  explicit Subject(const LookRequest& request) {
    Assets& assets = Service<Assets>();
    // A bare mesh is no object by itself, so one is created to carry it; whatever else has that
    // name must load as a template.
    if (Mesh* mesh = dynamic_cast<Mesh*>(&assets.LoadAny(request.name))) {
      object_ = &SceneObject::Create(request.name);
      object_->Add<MeshRenderer>().mesh = mesh;
    } else {
      const auto& subject = assets.Load<ObjectTemplate>(request.name);
      object_ = IsInterface(subject) ? &ShowAsInterface(subject) : &subject.Instantiate();
    }
    if (request.level) LevelModel::ShowLevel(*object_, *request.level);
    // Asked only now, so that a camera which came with the instance counts and keeps the studio
    // away.
    if (Camera::All().empty()) studio_.emplace(request.turnDegrees);
    if (!request.clip.empty()) FindClip(request.clip);
  }

  std::pair<int, int> UsualSize() const {
    // With a studio and a clip the frames are narrow: the usual six of 320 make a strip 1920 wide.
    return !studio_ ? kScreenSize : clip_ ? kStripFrameSize : kModelSize;
  }

  // The first at the clip's start; the last at its end, unless that is the start again.
  void ShowFrame(int frame, int frames) {
    if (!clip_) return;
    // A loop's end is its start again, so six frames stand at 0, 1/6 and so on to 5/6; otherwise
    // they stand at 0, 0.2 and so on to 1. The max keeps a single frame from dividing by zero. The
    // asset's wrap is asked, since FindClip() has overwritten the state's.
    const int steps = std::max(1, clip_->clip->wrap == ClipWrap::kLoop ? frames : frames - 1);
    clip_->SetNormalizedTime(static_cast<float>(frame) / steps);
    player_->Sample();
  }

  void FrameAll(int frames) {
    if (!studio_) return;
    BoundingBox bounds;
    // Backwards, so that the first frame is the pose left standing.
    for (int frame = frames - 1; frame >= 0; --frame) {
      ShowFrame(frame, frames);
      bounds.Include(BoundsOfSubtree(*object_));
    }
    studio_->Frame(bounds);
  }

  void LoopClip() {
    if (!clip_) return;
    clip_->wrap = ClipWrap::kLoop;
    clip_->speed = 1;
  }

 private:
  // It stands still at its start.
  void FindClip(const std::string& name) {
    for (ClipPlayer* player : object_->GetAllInChildren<ClipPlayer>()) {
      // After a hit nothing is assigned any more, so player_ and clip_ belong together. Without
      // one, player_ is just the last that was tried, and is set again below.
      if (!clip_) player_ = player, clip_ = player->Find(name);
    }
    if (!clip_) {
      const auto* asset = dynamic_cast<Clip*>(Service<Assets>().Find(name));
      if (!asset) throw std::runtime_error(fmt::format("there is no clip \"{}\"", name));
      // An animator's clips are written for its object.
      Animator* animator = object_->GetInChildren<Animator>();
      // Disabled, so that it doesn't pose the same object as the ClipPlayer that takes over.
      if (animator) animator->SetEnabled(false);
      player_ = &(animator ? animator->Object() : *object_).GetOrAdd<ClipPlayer>();
      clip_ = &player_->AddClip(*asset);
    }
    player_->Play(clip_->name);
    clip_->wrap = ClipWrap::kClamp;
    // At speed 0 the time is ShowFrame()'s alone to set, until LoopClip() lets the clip run.
    clip_->speed = 0;
  }

  Handle<SceneObject> object_;
  std::optional<Studio> studio_;
  Handle<ClipPlayer> player_;
  ClipState* clip_ = nullptr;
};

void RunInWindow(const LookRequest& request) {
  // Declared before the client, so it is destroyed after it and its files last as long as they are
  // in use.
  const TemporaryFolder files;
  Client client(files.PathOf(""));
  Service<Assets>().Mount(std::make_unique<UnpackedAssetSource>());
  SteppedClient::PlayMocked("lumarch", ConnectUi);
  Subject subject(request);
  const auto [width, height] = request.size.value_or(kScreenSize);
  Window window(request.name, width, height);
  subject.FrameAll(request.frames);
  subject.LoopClip();
  window.Run();
}

Image DrawStrip(const LookRequest& request) {
  SteppedClient stepped;
  stepped.PlayMocked("lumarch", ConnectUi);
  Subject subject(request);
  const auto [width, height] = request.size.value_or(subject.UsualSize());
  const int frames = request.clip.empty() ? 1 : request.frames;
  Image strip(width * frames, height, PixelFormat::kRgb);
  Service<Screen>().Resize(width, height);
  stepped.RunFrames();
  stepped.RunSeconds(request.afterSeconds);
  // Only after the resize and the run, because the framing depends on the camera's aspect and on
  // the subject's bounds at this moment.
  subject.FrameAll(frames);

  Drawing& drawing = Service<Drawing>();
  drawing.Start(Gpu::OpenOffScreen());
  drawing.samples = 4;
  Service<Lighting>().fineShadows = true;
  for (int frame = 0; frame < frames; ++frame) {
    subject.ShowFrame(frame, frames);
    stepped.RunFrames();
    PasteIntoSheet(strip, drawing.ReadScreen(), frame, 0);
  }
  ReportFlaws();
  return strip;
}

}  // namespace

int Look(const LookRequest& request) {
  // Installed before anything is loaded, so that errors in loading count for the exit status too.
  const ErrorWatch& watch = ErrorWatch::Install();
  if (request.inWindow) {
    RunInWindow(request);
  } else {
    // Absolute, so that even a bare look.png has a parent folder to create.
    const std::filesystem::path out = std::filesystem::absolute(request.out);
    // Drawn before the file is opened: opening truncates it, and an exception in drawing should
    // leave the earlier picture alone.
    const Image picture = request.world.IsMade()
                              ? DrawWorld(request.world, request.size.value_or(kScreenSize))
                              : DrawStrip(request);
    std::filesystem::create_directories(out.parent_path());
    // In place, since it may be a link or a device.
    std::ofstream file(out, std::ios::binary);
    // Without the flush a full disk would show only in the stream's destructor, which tells
    // nobody.
    if (!(file << EncodePng(picture)).flush())
      throw std::runtime_error("can't write " + request.out);
    fmt::print("{}\n", request.out);
  }
  return watch.ExitStatus();
}

}  // namespace vorn
