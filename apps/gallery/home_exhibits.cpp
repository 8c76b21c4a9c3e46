// The home HUD with all that it has room for, in windows of three shapes and both languages.
#include <chrono>

#include <fmt/format.h>

#include "engine/assets/assets.h"
#include "engine/drawing/screen.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "gallery/gallery.h"
#include "model/alliance/alliance_registry.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_records.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "view/world/world_preview.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Gives the user what the HUD can show: a name, a finished tutorial, a shield with 11 hours left
// by the session's clock, and an alliance. The clide is set first, since the membership is looked
// up by it.
void MakePlayer() {
  User().clide = "ada";
  User().SetName("Ada");
  User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  User().Records().shieldExpiryTime = Online().Context().Now() + 11h;
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("lamps", "The Lamplighters");
  User().SetAllianceMembership(&alliance.Members().FindOrCreate(User().clide));
}

const Exhibit kHomeHud("home_hud_full", [](Gallery& gallery) {
  constexpr Vector2 kCastle{22, 22};
  constexpr float kHeight = 40;
  WorldPreview preview(gallery);
  MakePlayer();
  WorldPreview::BuildHomeLike("big");
  preview.ShowHome();
  for (const std::string language : {"en", "de"}) {
    // Set before the HUD is made, which happens anew for each language, so that no text is left
    // over from the one before.
    gallery.client.settings.SetLanguage(language);
    SceneObject& hud = gallery.Show("samples/home/hud");
    SceneObjectUtils::FindByName(hud, "news")->DestroyNow();  // its stories would pop up
    SceneObject& contests = *SceneObjectUtils::FindByName(hud, "contestDisplayArea");
    UIUtils::AddChild(contests, Service<Assets>().Load<ObjectTemplate>("samples/home/contest"));
    contests.SetActive(true);
    // Each countdown gets 23 hours more than the last, so they show different lengths: 5 h 12 min,
    // then 28 h 12 min, then 51 h 12 min.
    auto left = 5h + 12min;
    for (Countdown* countdown : hud.GetAllInChildren<Countdown>()) {
      countdown->SetTargetTime(Online().Context().Now() + left);
      left += 23h;
    }
    for (const int width : {960, 1280, 1600}) {
      Service<Screen>().Resize(width, 720);
      // Aimed again after each Resize, so that all widths have the same centre and height.
      preview.LookAt(kCastle, kHeight);
      // Language and width are both in the name, which keeps the six pictures apart: en_960x720 up
      // to de_1600x720.
      gallery.Shot(fmt::format("{}_{}x720", language, width));
    }
    // Otherwise the German HUD would be added on top of the English one.
    hud.DestroyNow();
  }
});

}  // namespace
}  // namespace vorn
