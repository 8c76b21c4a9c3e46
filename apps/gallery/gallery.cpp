/*
 * Runs a mocked session whose screen an exhibit fills, pictures and empties. Drawing starts before
 * the session plays, and the backdrop is put into the scene last, apart from the root, where Show
 * adds its templates. Shot lets time pass before it draws, so that what it reads back, and the
 * layout it checks, are those of the settled screen.
 */
#include "gallery/gallery.h"

#include "driver/target.h"
#include "engine/assets/assets.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/widgets/flaws.h"
#include "ui/connect_ui.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/world_preview.h"

namespace vorn {

Gallery::Gallery(Folder pictures) : pictures_(std::move(pictures)) {
  StartDrawing();
  PlayMocked("lumarch", [](Session& session) {
    ConnectUi(session);
    WorldPreview::Connect(session);
  });
  Service<Assets>().Load<ObjectTemplate>("samples/backdrop").Instantiate();
}

SceneObject& Gallery::Show(std::string_view name) {
  return RootUI::Instance().Add(Service<Assets>().Load<ObjectTemplate>(name));
}

void Gallery::Shot(const std::string& name, float afterSeconds) {
  RunSeconds(afterSeconds);
  Drawing& drawing = Service<Drawing>();
  drawing.DrawFrame();
  pictures_.Write(name + ".png", EncodePng(drawing.ReadScreen()));
  // Gathers over all shots of this gallery, and Clear leaves it alone, so it can be written out
  // once at the end.
  screensShown.merge(ScreensShown());
  for (const std::string& flaw : FindFlaws(RootUI::Instance().Object())) {
    Logger::ErrorCh(LogChannels::UI, 0, name, flaw);
  }
}

void Gallery::Clear() {
  RootUI::RemoveElements();
  RunSeconds(0.5f);
}

// Exhibits register while globals are being initialised, in no fixed order between source files. A
// static within the function is made at its first use, so the map exists for whichever comes
// first.
std::map<std::string, Exhibit::Run>& Exhibit::All() {
  static std::map<std::string, Run> all;
  return all;
}

}  // namespace vorn
