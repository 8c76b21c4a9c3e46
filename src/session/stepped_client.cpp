/*
 * Sets up a client with fixed settings and drives it by hand. Both clocks, the steady one the
 * client reads and the device's time of day, move on in RunFrames just before each scene frame.
 */
#include "session/stepped_client.h"

#include "content/device/vorn_device.h"
#include "content/loading/unpacked_asset_source.h"
#include "engine/assets/assets.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/screen.h"
#include "foundation/math/rounding.h"
#include "model/profile/player_faction.h"

namespace vorn {

SteppedClient::SteppedClient() {
  client.tunables.Features_OverrideTutorialGroup = 1;  // so that the player draws no faction
  client.settings.SetLanguage("en");
  client.settings.country.Set("gb");
  Service<Assets>().Mount(std::make_unique<UnpackedAssetSource>());
  Service<Screen>().Resize(1280, 720);
}

Session& SteppedClient::PlayMocked(std::string_view faction,
                                   const std::function<void(Session&)>& connect) {
  // The order counts: the ports are filled before the mocked start loads the player, and User()
  // can be asked for his faction only after it.
  Session& session = Session::Begin();
  if (connect) connect(session);
  session.Online().StartPlayingMocked();
  User().Faction().SetFaction(Data().GetFactionConfigById(faction));
  return session;
}

void SteppedClient::StartDrawing(bool weakDevice) {
  Drawing& drawing = Service<Drawing>();
  drawing.Start(Gpu::OpenOffScreen());
  drawing.drawsFrames = false;
  DeviceHardware hardware = DeviceHardware::OfThisMachine();
  hardware.model = weakDevice ? "software graphics" : "";
  Service<VornDevice>().GetAndApplyProfile(Data(), hardware);
  if (weakDevice) return;
  drawing.samples = 4;
  Service<Lighting>().fineShadows = true;
}

void SteppedClient::RunFrames(int frames) {
  using std::chrono::floor;
  for (int i = 0; i < frames; ++i) {
    // Subtracting two rounded totals carries the remainder into the next frame. Rounding each
    // frame's time by itself would let the device clock fall behind over many frames.
    const auto before = floor<TimeSpan>(now_);
    now_ += frameTime;
    deviceClock_.Advance(floor<TimeSpan>(now_) - before);
    client.GetScene().RunFrame();
  }
}

void SteppedClient::RunSeconds(float seconds) {
  // Rounds to whole frames: with the default frame time, one second is 1 / 0.033334 = 29.9994, so
  // 30 frames.
  RunFrames(RoundToInt(std::chrono::duration<double>(seconds) / frameTime));
}

}  // namespace vorn
